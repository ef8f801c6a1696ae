import type { BrowserContext } from "@playwright/test";
import type { Running } from "../sandbox/server";
import { expect, test } from "./fixtures";

/** Browsers have no locks for a page that came over an unsafe connection, as from this made-up address. */
const UNSAFE = "http://loja.example";

/** Opens the app in a window at this address. */
async function open(context: BrowserContext, world: Running, address: string) {
  await context.route(`${UNSAFE}/**`, async (route) => {
    const url = route.request().url().replace(UNSAFE, world.address);
    await route.fulfill({ response: await route.fetch({ url }) });
  });
  const page = await context.newPage();
  await page.goto(`${address}/index.html`);
  return { page, notice: page.getByText("já está aberto em outra janela") };
}

for (const [connection, address] of [
  ["a safe", ""],
  ["an unsafe", UNSAFE],
] as const)
  test(`over ${connection} connection, too, only one window has the app`, async ({ context, world }) => {
    const first = await open(context, world, address);
    await expect(first.page.locator("body.opening")).toHaveCount(0);
    const { notice } = await open(context, world, address);
    await expect(notice).toBeVisible();
    await first.page.close();
    await expect(notice).toBeHidden();
  });

for (const [state, sleeps] of [
  ["busy", false],
  ["asleep", true],
] as const)
  test(`a window that is ${state} when another one opens never shares the app with it`, async ({
    context,
    world,
  }) => {
    const first = await open(context, world, UNSAFE);
    await expect(first.page.locator("body.opening")).toHaveCount(0);
    // In the middle of a sale a page asks before it is left. This operator would like to stay.
    await first.page.evaluate(() => addEventListener("beforeunload", (event) => event.preventDefault()));
    await first.page.getByLabel("Usuário").tap();
    first.page.on("dialog", (question) => question.dismiss());
    // The window stands still until this call is answered.
    let answer = () => {};
    await first.page.route("**/stand-still", (route) => {
      answer = () => void route.fulfill({ body: "" });
    });
    const silence = first.page.evaluate((sleeps) => {
      const call = new XMLHttpRequest();
      call.open("GET", "stand-still", false);
      call.send();
      // A browser tells a window that it slept before the window reads what it has missed.
      if (sleeps) document.dispatchEvent(new Event("resume"));
    }, sleeps);
    const second = await open(context, world, UNSAFE);
    await expect(second.page.locator("body.opening")).toHaveCount(0);
    answer();
    await silence;
    // An operator may have used the second window for hours while the first one slept.
    const [leaves, stays] = sleeps ? [first, second] : [second, first];
    await expect(leaves.notice).toBeVisible();
    await expect(stays.notice).toBeHidden();
  });
