import type { Browser, Page } from "@playwright/test";
import { enter } from "../journeys/fixtures";

/**
 * For how long the screen answers no touch at each step of a sale, at its worst: the length of the browser's longest task,
 * which tells of none below 50 ms.
 */
export async function measureSale(
  browser: Browser,
  address: string,
  slowDown: (page: Page) => Promise<void>,
): Promise<Record<string, number>> {
  const page = await browser.newPage({ viewport: { width: 360, height: 640 }, hasTouch: true });
  await page.addInitScript(() => {
    window.longest = 0;
    new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) window.longest = Math.max(window.longest, duration);
    }).observe({ type: "longtask" });
  });
  await page.goto(address);
  await enter(page);
  const tap = (name: string) => page.getByRole("button", { name, exact: true }).tap();
  await page.getByLabel("O que o aparelho lê").waitFor();
  await slowDown(page);

  const steps: Record<string, () => Promise<void>> = {
    "a product is read": async () => {
      await page.getByLabel("O que o aparelho lê").fill("1001");
      await tap("Ler");
    },
    "it joins the sale": () => tap("Adicionar ao carrinho"),
    "the cart opens": () => tap("Carrinho"),
    "ways to pay": () => tap("Pagar"),
    "the card pays": () => tap("Débito"),
    "the next sale begins": async () => {
      await tap("Nova venda");
      await tap("OK");
    },
  };
  const found: Record<string, number> = {};
  for (const [name, take] of Object.entries(steps)) {
    await page.evaluate(() => {
      window.longest = 0;
    });
    await take();
    await page.waitForTimeout(1500);
    found[name] = await page.evaluate(() => window.longest);
  }
  await page.close();
  return found;
}

declare global {
  interface Window {
    longest: number;
  }
}
