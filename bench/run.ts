import { existsSync, mkdtempSync, rmSync, statfsSync } from "node:fs";
import { chromium, type Page } from "@playwright/test";
import { build, preview } from "vite";
import { findBrowser } from "../journeys/browser";
import { start } from "../sandbox/server";
import { measureSale, type StepTime } from "./sale";

const memory = useMemory();

/** Slows the processor down to a sixth of its speed, about that of a handheld. */
const SLOWER = 6;

const outDir = "node_modules/.bench";
const input = { app: "bench/app.html", dom: "bench/dom.html", signIn: "bench/signIn.html" };
// Builds the app as shops install it, then the pages that only measure.
await build({ logLevel: "error", mode: "trial" });
await build({ logLevel: "error", mode: "bench", build: { outDir, rolldownOptions: { input } } });
const backOffice = await start();
const site = await preview({ build: { outDir }, preview: { port: 0 } });
const browser = await chromium.launch(findBrowser(memory));

async function slowDown(page: Page): Promise<void> {
  const devtools = await page.context().newCDPSession(page);
  await devtools.send("Emulation.setCPUThrottlingRate", { rate: SLOWER });
}

/**
 * Measures the time from opening the page until its first field can be typed into, and until its buttons work. Returns
 * the medians of several openings.
 */
async function measureOpening(address: string, prepare?: string): Promise<{ typed: number; tapped: number }> {
  const context = await browser.newContext({ viewport: { width: 360, height: 640 } });
  if (prepare) {
    const page = await context.newPage();
    await page.goto(prepare);
    await page.locator("input").first().waitFor();
    await page.close();
  }
  const times: { typed: number; tapped: number }[] = [];
  for (let time = 0; time < 9; time++) {
    const page = await context.newPage();
    await slowDown(page);
    await page.goto(address, { waitUntil: "commit" });
    const opening = await page.evaluate(async () => {
      do {
        await new Promise(requestAnimationFrame);
      } while (!document.querySelector("input"));
      await new Promise((go) => setTimeout(go));
      const typed = performance.now();
      while (document.querySelector(".opening")) await new Promise(requestAnimationFrame);
      await new Promise((go) => setTimeout(go));
      return { typed, tapped: performance.now() };
    });
    times.push(opening);
    await page.close();
  }
  await context.close();
  const middle = (what: "typed" | "tapped") => times.map((time) => time[what]).sort((a, b) => a - b)[4] ?? 0;
  return { typed: middle("typed"), tapped: middle("tapped") };
}

async function measure(
  name: keyof typeof input,
  lines: number,
  what: "measure" | "measureRead" = "measure",
): Promise<number> {
  const page = await browser.newPage({ viewport: { width: 360, height: 640 } });
  page.on("pageerror", (error) => console.error(error));
  await page.goto(`${site.resolvedUrls?.local[0]}${input[name]}?${backOffice.address}`);
  await page.waitForFunction(() => "measure" in window);
  await slowDown(page);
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

console.log("\nFrom opening the page to a sign-in that can be typed into, in milliseconds:\n");
const signIn = await measureOpening(
  `${backOffice.address}/index.html`,
  `${backOffice.address}/?device=browser`,
);
const byHand = await measureOpening(`${site.resolvedUrls?.local[0]}${input.signIn}`);
console.log(
  `app ${signIn.typed.toFixed(0)}, hand-written page ${byHand.typed.toFixed(0)}: ` +
    `ratio ${(signIn.typed / byHand.typed).toFixed(2)} (aim: 1.5 or less); its buttons answer after ${signIn.tapped.toFixed(0)}`,
);

console.log("\nThe steps of a sale, in milliseconds: usually, and at worst.\n");
console.log(`${"".padEnd(22)} no touch is answered (aim: 100 or less)   until the next screen is there`);
const sales: Record<string, StepTime>[] = [];
for (let time = 0; time < 7; time++) sales.push(await measureSale(browser, backOffice.address, slowDown));
const told = (time = 0) => (time < 50 ? "under 50" : time.toFixed(0)).padStart(10);
for (const step of Object.keys(sales[0] ?? {})) {
  const sorted = (what: keyof StepTime) => sales.map((sale) => sale[step]?.[what] ?? 0).sort((a, b) => a - b);
  const [deaf, next] = [sorted("deaf"), sorted("next")];
  console.log(
    `${step.padEnd(22)} ${told(deaf[3])} ${told(deaf[6])} ${"".padEnd(18)} ${told(next[3])} ${told(next[6])}`,
  );
}

await browser.close();
await site.close();
await backOffice.stop();

/**
 * Returns a folder in memory for the browser and its files, if there is room. On a disk, the browser sometimes has to
 * wait for its own program, which spoils the times.
 */
function useMemory(): string | undefined {
  const memory = "/dev/shm";
  if (!existsSync(memory)) return;
  const { bavail, bsize } = statfsSync(memory);
  if (bavail * bsize < 2 ** 30) return;
  const folder = mkdtempSync(`${memory}/bench-`);
  process.env.TMPDIR = folder;
  process.on("exit", () => rmSync(folder, { recursive: true }));
  return folder;
}
