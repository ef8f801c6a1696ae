import { existsSync } from "node:fs";
import { rootCertificates } from "node:tls";
import { type Plugin, runnerImport } from "vite";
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

/** What a page may load. Its code is all its own: no text from outside ever runs. */
const policy: Plugin = {
  name: "policy",
  apply: "build",
  transformIndexHtml: () => {
    const content = [
      "default-src 'self'",
      "style-src 'self' 'unsafe-inline'",
      // The back office, pictures and films are wherever a shop has them.
      "connect-src *",
      "img-src * data: blob:",
      "media-src * blob:",
      "frame-src http: https:",
      // On an iPhone the reader of PDFs starts its worker this way.
      "worker-src 'self' blob:",
      "base-uri 'none'",
      "form-action 'none'",
    ].join("; ");
    const attrs = { "http-equiv": "Content-Security-Policy", content };
    return [{ tag: "meta", attrs, injectTo: "head-prepend" }];
  },
};

/** The page of the app brings its first screen along, to be seen and typed into before any code has run. */
const firstScreen: Plugin = {
  name: "first-screen",
  apply: "build",
  async transformIndexHtml(page, { path }) {
    if (path !== "/index.html") return;
    const { module } = await runnerImport<typeof import("./src/firstScreen")>("./src/firstScreen.tsx");
    return page.replace("<!-- The first screen. -->", module.firstScreen);
  },
};

/** The certificates that an Android app with pinned ones trusts. */
const PINNED = "shell/android/src/main/assets/pinned.pem";

/** These have to be the shop's own: everybody can read the built-in ones in this repository. */
const secrets: Plugin = {
  name: "secrets",
  apply: "build",
  configResolved({ env, logger, mode }) {
    if (mode !== "production") return;
    for (const name of ["VITE_INTEGRITY_KEY", "VITE_FILE_PASSPHRASE"])
      if (!env[name])
        logger.warn(`${name} is not set: this build has the one for trying, and suits no shop.`);
    const { VITE_INTEGRITY_KEY: key, VITE_SSLP } = env;
    if (key !== undefined && key.length !== 16)
      logger.warn(`VITE_INTEGRITY_KEY has ${key.length} characters, not 16: every call will fail.`);
    if (VITE_SSLP === "true" && !existsSync(PINNED))
      logger.warn(`${PINNED} is missing: the Android app of this build will reach no back office.`);
  },
};

/** Pages for trying the app, which no shop may have at its address: they wipe a terminal. */
const trialPages = {
  // The app in the stand-in world: a configured terminal with simulated devices.
  sandbox: "sandbox.html",
  // Every popup and widget in each of its states, to look at.
  gallery: "gallery.html",
};

export default defineConfig(({ mode }) => ({
  base: "./",
  plugins: [certificates, policy, firstScreen, secrets],
  build: {
    outDir: mode === "trial" ? "node_modules/.trial" : "dist",
    target: "chrome90",
    // What the style sheet brings along is read before anything is seen: the logos may come a moment later.
    assetsInlineLimit: 0,
    // In kB. The reader of PDFs is as large as this, and is loaded only when it is needed.
    chunkSizeWarningLimit: 600,
    modulePreload: {
      polyfill: false,
      resolveDependencies: (_file, needed, { hostType }) => (hostType === "html" ? needed : []),
    },
    rolldownOptions: {
      // The sign-in is a part of the page on purpose, though screens are loaded by their names.
      checks: { ineffectiveDynamicImport: false },
      input: { index: "index.html", ...(mode === "trial" && trialPages) },
      output: {
        codeSplitting: {
          groups: [
            // All that the sign-in needs comes in one piece,
            { name: "app", test: /src.(page|platform.browser.browserPlatform)\.tsx?$/, priority: 1 },
            // and all that several screens share in another.
            { name: "shared", test: /src|lucide/, minShareCount: 3 },
          ],
        },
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
    setupFiles: "sandbox/afterTests.ts",
    // Thousands of sales take their time on a busy machine.
    testTimeout: 180_000,
    expect: { poll: { timeout: 20_000 } },
  },
}));
