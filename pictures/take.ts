import { chromium, type Page } from "@playwright/test";
import { browserPath } from "../journeys/browser";
import { enter, fillCart } from "../journeys/fixtures";
import { start } from "../sandbox/server";

const PRODUCTS = ["1001", "1003", "1002"];

/** The README's pictures, of the app as it was built last. */
const pictures: Record<string, { width: number; height: number; open(page: Page): Promise<void> }> = {
  cart: {
    width: 360,
    height: 640,
    async open(page) {
      await enter(page);
      await fillCart(page, ...PRODUCTS);
    },
  },
  receipt: {
    width: 1300,
    height: 760,
    async open(page) {
      const app = page.frameLocator("iframe");
      await enter(app);
      await fillCart(app, ...PRODUCTS);
      for (const name of ["Pagar", "Débito", "Imprimir", "Impressora do aparelho - Interna", "OK"])
        await app.getByRole("button", { name }).tap();
    },
  },
};

const server = await start();
// Or the printed receipt would make room for the next sale.
server.backOffice.data.settings["calderine.business.redirects-new-sale-when-printing"] = false;
const browser = await chromium.launch({ executablePath: await browserPath(), args: ["--no-sandbox"] });
for (const [name, { open, ...viewport }] of Object.entries(pictures)) {
  const page = await browser.newPage({ viewport, hasTouch: true, locale: "pt-BR" });
  await page.goto(server.address);
  await open(page);
  // What the operator was told meanwhile has gone by then.
  await page.waitForTimeout(4000);
  await page.screenshot({ path: `pictures/${name}.png` });
}
await browser.close();
await server.stop();
