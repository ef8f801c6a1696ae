import { defineConfig } from "vitest/config";

export default defineConfig({
  base: "./",
  build: {
    target: "chrome80",
    rolldownOptions: {
      input: {
        // The app as it is installed on a device.
        index: "index.html",
        // The same app in the stand-in world: a configured terminal with simulated devices.
        sandbox: "sandbox.html",
      },
    },
  },
  test: {
    include: ["src/**/*.test.ts", "src/**/*.test.tsx", "sandbox/**/*.test.ts"],
    env: { TZ: "America/Sao_Paulo" },
  },
});
