/** A page that shows a cart. */
interface CartPage {
  /** Shows so many lines, scrolled to the last one. */
  open(lines: number): Promise<void>;
  /** Searches for `NEW_PRODUCT`. The returned function adds it to the cart. */
  search(): Promise<() => void>;
  removeLast(): Promise<void>;
}

declare global {
  interface Window {
    measure(lines: number): Promise<number>;
    /** Milliseconds from a code before the camera until the next one can be read, with so many lines in the cart. */
    measureRead(lines: number): Promise<number>;
  }
}

export const NEW_PRODUCT = "Camiseta básica";
export const TIMES = 16;

/** Lets the page measure the average time from an answered search to the painted line, in milliseconds. */
export function offer(page: CartPage): void {
  window.measure = async (lines) => {
    await page.open(lines);
    let sum = 0;
    for (let time = 0; time < TIMES; time++) {
      // Waits until the page is idle. The random part starts the measurement at any moment between two frames.
      await new Promise((go) => setTimeout(go, 1000 + Math.random() * 50));
      const add = await page.search();
      const start = performance.now();
      add();
      await painted();
      // The first quarter doesn't count: the browser has not compiled all of the code yet.
      if (time >= TIMES / 4) sum += performance.now() - start;
      await page.removeLast();
    }
    return sum / (TIMES * 0.75);
  };
}

async function painted(): Promise<void> {
  const isThere = () => [...document.querySelectorAll("main h2")].at(-1)?.textContent === NEW_PRODUCT;
  do {
    await new Promise(requestAnimationFrame);
  } while (!isThere());
  document.querySelector("main")?.scrollTo(0, 1e9);
  // The browser paints between this frame's callbacks and the next message.
  await new Promise((go) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = go;
    port2.postMessage(undefined);
  });
}
