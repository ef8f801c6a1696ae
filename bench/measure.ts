/** A page that shows a cart. */
export interface CartPage {
  /** Shows so many lines, scrolled to the last one. */
  open(lines: number): Promise<void>;
  /** Ends when a search has found the product of this name; the result puts it into the cart. */
  search(name: string): Promise<() => void>;
  removeLast(): Promise<void>;
}

declare global {
  interface Window {
    measure(lines: number): Promise<number>;
  }
}

const TIMES = 40;

/** Lets the page tell how many milliseconds pass from an answered search to the painted line, on average. */
export function offer(page: CartPage): void {
  window.measure = async (lines) => {
    await page.open(lines);
    let sum = 0;
    for (let time = 0; time < TIMES; time++) {
      const name = `Novo produto ${time}`;
      // Answers come at any moment between two frames.
      await new Promise((go) => setTimeout(go, Math.random() * 50));
      const add = await page.search(name);
      const start = performance.now();
      add();
      await painted(name);
      // The first ones meet code that the browser has not compiled yet.
      if (time >= TIMES / 4) sum += performance.now() - start;
      await page.removeLast();
    }
    return sum / (TIMES * 0.75);
  };
}

async function painted(name: string): Promise<void> {
  const isThere = () => [...document.querySelectorAll("main h2")].at(-1)?.textContent === name;
  do await new Promise(requestAnimationFrame);
  while (!isThere());
  // The browser paints between this frame's callbacks and the next message.
  await new Promise((go) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = go;
    port2.postMessage(undefined);
  });
}
