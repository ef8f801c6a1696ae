import type { Browser, Page } from "@playwright/test";
import { enter } from "../journeys/fixtures";

/** The times of one step, in milliseconds. */
export interface StepTime {
  /** The longest time without an answer to a touch: the browser's longest task. It reports none below 50 ms. */
  deaf: number;
  /** The time from the last tap until the next screen is painted. */
  next: number;
}

/** Makes a sale and returns the times of its steps, by their names. */
export async function measureSale(
  browser: Browser,
  address: string,
  slowDown: (page: Page) => Promise<void>,
): Promise<Record<string, StepTime>> {
  const page = await browser.newPage({ viewport: { width: 360, height: 640 }, hasTouch: true });
  await page.addInitScript(watch);
  await page.goto(address);
  await enter(page);
  const tap = (name: string) => page.getByRole("button", { name, exact: true }).tap();
  await page.getByLabel("O que o aparelho lê").waitFor();
  await slowDown(page);

  const found: Record<string, StepTime> = {};
  /** Measures one step. The next screen counts as open once its `button` can be tapped. */
  const step = async (name: string, button: string, take: () => Promise<void>) => {
    await page.evaluate(() => {
      window.longest = 0;
    });
    const arriving = page.evaluate((name) => window.timeUntil(name), button);
    await take();
    const next = await arriving;
    await page.waitForTimeout(1000);
    found[name] = { deaf: await page.evaluate(() => window.longest), next };
  };
  await step("a product is read", "Adicionar ao carrinho", async () => {
    await page.getByLabel("O que o aparelho lê").fill("1001");
    await tap("Ler");
  });
  await step("it joins the sale", "Informar Manualmente", () => tap("Adicionar ao carrinho"));
  await step("the cart opens", "Pagar", () => tap("Carrinho"));
  await step("ways to pay", "Débito", () => tap("Pagar"));
  await step("the card pays", "Nova venda", () => tap("Débito"));
  await step("the next sale begins", "Informar Manualmente", async () => {
    await tap("Nova venda");
    await tap("OK");
  });
  await page.close();
  return found;
}

/** Runs in the page, before anything else. */
function watch(): void {
  window.longest = 0;
  new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) window.longest = Math.max(window.longest, duration);
  }).observe({ type: "longtask" });

  let tapped = 0;
  window.addEventListener("click", ({ timeStamp }) => (tapped = timeStamp), true);
  window.timeUntil = async (name) => {
    let buttons: HTMLButtonElement[];
    do {
      await new Promise(requestAnimationFrame);
      buttons = [...document.querySelectorAll("button")];
    } while (
      !buttons.some((button) => !button.disabled && (button.ariaLabel ?? button.textContent?.trim()) === name)
    );
    // The browser paints between this frame's callbacks and the next task.
    await new Promise((go) => setTimeout(go));
    return performance.now() - tapped;
  };
}

declare global {
  interface Window {
    longest: number;
    /** Milliseconds from the last tap until the page shows a button of this name. */
    timeUntil(name: string): Promise<number>;
  }
}
