import { rootCertificates } from "node:tls";
import type { Plugin } from "vite";
import { defineConfig } from "vitest/config";

/** The certificate authorities that the app puts on a device for its card server: Mozilla's, as Node brings them. */
const certificates: Plugin = {
  name: "certificates",
  generateBundle() {
    this.emitFile({
      type: "asset",
      fileName: "certificates/mozilla.pem",
      source: `${rootCertificates.join("\n")}\n`,
    });
  },
};

export default defineConfig({
  base: "./",
  plugins: [certificates],
  build: {
    target: "chrome90",
    rolldownOptions: {
      input: {
        // The app as it is installed on a device.
        index: "index.html",
        // The same app in the stand-in world: a configured terminal with simulated devices.
        sandbox: "sandbox.html",
        // Every popup and widget in each of its states, to look at.
        gallery: "gallery.html",
      },
    },
  },
  // The development server looks for packages before it reads tsconfig.json.
  optimizeDeps: { rolldownOptions: { transform: { jsx: { importSource: "preact" } } } },
  test: {
    include: ["src/**/*.test.ts", "src/**/*.test.tsx", "sandbox/**/*.test.ts"],
    env: { TZ: "America/Sao_Paulo" },
    // Tests open worlds of their own and leave nothing behind: four times as fast, in any order.
    isolate: false,
  },
});
