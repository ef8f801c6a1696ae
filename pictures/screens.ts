import { chromium } from "@playwright/test";
import { browserPath } from "../journeys/browser";
import { fullShop } from "../sandbox/fullShop";
import { start } from "../sandbox/server";
import { type ScreenName, states } from "../src/shell/states";
import { FOLDER, Walker } from "./Walker";
import { walks } from "./walks";

/** Photographs every screen, as somebody comes to it who only taps and types. Fails when one can't be reached. */
const browser = await chromium.launch({ executablePath: await browserPath(), args: ["--no-sandbox"] });
const seen = new Set<ScreenName>();
const wanted = process.argv.slice(2);
const names = Object.keys(walks).filter((name) => !wanted.length || wanted.includes(name));
let failed = false;

async function take(name: string): Promise<void> {
  const server = await start(0, fullShop);
  const context = await browser.newContext({
    viewport: { width: 360, height: 640 },
    ...{ hasTouch: true, isMobile: true, locale: "pt-BR", timezoneId: "America/Sao_Paulo" },
  });
  const walker = new Walker(await context.newPage(), server, seen);
  try {
    await walks[name]?.(walker);
    // The last screen may still be on its way.
    await walker.page.waitForTimeout(1500);
    await walker.look();
    if (process.env.END) {
      await walker.page.screenshot({ path: `/tmp/shots/end_${name}.png` });
      console.log(
        name,
        await walker.page.evaluate(() => [
          window.app?.screens.current?.state.name,
          window.app?.popups.layers.map((l) => l.kind),
        ]),
      );
    }
  } catch (error) {
    failed = true;
    console.error(`${name}: ${error}`);
    await walker.page.screenshot({ path: `${FOLDER}/_${name}.png` });
    console.error(await walker.page.locator("body").ariaSnapshot());
  }
  await context.close();
  await server.stop();
}

async function takeNext(): Promise<void> {
  for (let name = names.shift(); name; name = names.shift()) await take(name);
}
await Promise.all([1, 2, 3].map(takeNext));
await browser.close();

const missing = [...states.values()].filter(({ controller, name }) => controller && !seen.has(name));
console.log(`${seen.size} screens in ${FOLDER}`);
if (missing.length && !wanted.length) {
  console.error(`Not reached: ${missing.map(({ name }) => name).join(", ")}`);
  failed = true;
}
process.exitCode = failed ? 1 : 0;
