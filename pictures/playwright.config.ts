import { defineConfig } from "@playwright/test";
import journeys from "../playwright.config";

// Pictures from before this time don't count. Playwright's workers inherit the variable.
process.env.PICTURES_SINCE ??= `${Date.now()}`;

/** Takes all pictures. With `--project walks -g "by link"` it takes only those of the walks that match. */
export default defineConfig(journeys, {
  testDir: ".",
  outputDir: "../test-results",
  workers: Number(process.env.WALKERS) || 3,
  use: { actionTimeout: 20_000, screenshot: "only-on-failure" },
  projects: [
    { name: "walks", testMatch: /(walks|readme)\.spec\.ts/ },
    { name: "all", testMatch: "all.spec.ts", dependencies: ["walks"] },
  ],
});
