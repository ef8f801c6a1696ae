import type { Page } from "@playwright/test";
import { enter, expect, fillCart, test } from "../journeys/fixtures";
import { fullShop } from "../sandbox/fullShop";

const PRODUCTS = ["1001", "1003", "1002"];

// The shop that `npm start` opens.
test.beforeEach(({ world }) => {
  Object.assign(world.backOffice.data.settings, fullShop);
});

/** Takes the picture once short messages are gone and everything has loaded. */
async function take(page: Page, name: string): Promise<void> {
  await page.clock.runFor(10_000);
  for (const frame of page.frames()) await expect(frame.locator("[aria-busy=true]")).toHaveCount(0);
  await page.screenshot({ path: `pictures/${name}.png`, animations: "disabled" });
}

test("the cart", async ({ page }) => {
  await page.goto("/");
  await enter(page);
  await fillCart(page, ...PRODUCTS);
  await expect(page.getByRole("button", { name: "Pagar" })).toBeEnabled();
  await take(page, "cart");
});

test.describe(() => {
  test.use({ viewport: { width: 1300, height: 760 }, isMobile: false });

  test("a receipt on the handheld, and beside it", async ({ page, world }) => {
    // Otherwise the app starts the next sale after printing, and the receipt is gone.
    world.backOffice.data.settings["calderine.business.redirects-new-sale-when-printing"] = false;
    await page.goto("/");
    const app = page.frameLocator("iframe");
    await enter(app);
    await fillCart(app, ...PRODUCTS);
    for (const name of ["Pagar", "Débito", "Imprimir", "Impressora do aparelho - Interna", "OK"])
      await app.getByRole("button", { name }).tap();
    await take(page, "receipt");
  });
});
