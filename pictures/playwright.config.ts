import { defineConfig } from "@playwright/test";
import journeys from "../playwright.config";

// Pictures of earlier runs don't count. The workers inherit it.
process.env.PICTURES_SINCE ??= `${Date.now()}`;

/** Takes all pictures; `--project walks -g "by link"` only those of some walks. */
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
