import { chromium } from "@playwright/test";
import { build, preview } from "vite";
import { browserPath } from "../journeys/browser";
import { start } from "../sandbox/server";

/** The processor runs at a sixth of its speed: about that of a handheld. */
const SLOWER = 6;

const outDir = "node_modules/.bench";
const input = { app: "bench/app.html", dom: "bench/dom.html" };
await build({ logLevel: "error", build: { outDir, rolldownOptions: { input } } });
const backOffice = await start();
const site = await preview({ build: { outDir }, preview: { port: 0 } });
const browser = await chromium.launch({ executablePath: await browserPath(), args: ["--no-sandbox"] });

async function measure(
  name: keyof typeof input,
  lines: number,
  what: "measure" | "measureRead" = "measure",
): Promise<number> {
  const page = await browser.newPage({ viewport: { width: 360, height: 640 } });
  page.on("pageerror", (error) => console.error(error));
  await page.goto(`${site.resolvedUrls?.local[0]}${input[name]}?${backOffice.address}`);
  await page.waitForFunction(() => "measure" in window);
  const devtools = await page.context().newCDPSession(page);
  await devtools.send("Emulation.setCPUThrottlingRate", { rate: SLOWER });
  const time = await page.evaluate(([name, count]) => window[name](count), [what, lines] as const);
  await page.close();
  return time;
}

console.log("\nFrom the answered search to the painted line, in milliseconds:\n");
for (const [lines, aim] of [
  [20, 1.5],
  [500, 2],
] as const) {
  const app = await measure("app", lines);
  const dom = await measure("dom", lines);
  console.log(
    `${String(lines).padStart(4)} lines: app ${app.toFixed(1)}, hand-written page ${dom.toFixed(1)}: ` +
      `ratio ${(app / dom).toFixed(2)} (aim: ${aim} or less)`,
  );
}

console.log("\nFrom a code before the camera to the next one that it can read, in milliseconds:\n");
for (const lines of [1, 500])
  console.log(
    `${String(lines).padStart(4)} lines: ${(await measure("app", lines, "measureRead")).toFixed(1)}`,
  );

await browser.close();
await site.close();
await backOffice.stop();
