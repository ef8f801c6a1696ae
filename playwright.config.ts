import { availableParallelism } from "node:os";
import { defineConfig } from "@playwright/test";
import { findBrowser } from "./journeys/browser";

// The stand-in back office runs in the process of the journeys, and has to have the same day as the browser.
process.env.TZ = "America/Sao_Paulo";

export default defineConfig({
  testDir: "journeys",
  fullyParallel: true,
  workers: availableParallelism(),
  // Slow machines take their time.
  timeout: 90_000,
  expect: { timeout: 20_000 },
  reporter: [["list", { printSteps: false }]],
  use: {
    launchOptions: findBrowser(),
    viewport: { width: 360, height: 640 },
    hasTouch: true,
    isMobile: true,
    locale: "pt-BR",
    timezoneId: process.env.TZ,
    // `npx playwright test --trace on` records what happened: it takes a third of the time, so not always.
    trace: "off",
  },
});
