import { defineConfig } from "@playwright/test";
import { browserPath } from "./journeys/browser";

export default defineConfig({
  testDir: "journeys",
  fullyParallel: true,
  // Slow machines take their time.
  timeout: 90_000,
  expect: { timeout: 20_000 },
  reporter: [["list", { printSteps: false }]],
  use: {
    launchOptions: { executablePath: await browserPath(), args: ["--no-sandbox"] },
    viewport: { width: 360, height: 640 },
    hasTouch: true,
    isMobile: true,
    locale: "pt-BR",
    timezoneId: "America/Sao_Paulo",
    trace: "retain-on-failure",
  },
});
