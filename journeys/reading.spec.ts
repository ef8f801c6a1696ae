/*
 * Checks how product codes reach the sale: by the camera, by a scanner that types, by hand, or
 * from the list of codes on the desk. Most of the checks compare the cart's total, which shows a
 * lost or doubled code at once. Two groups of settings are merged into the back office's before
 * sign-in where a test needs them. The scanner tests send keys to whatever has the focus, so the
 * element tapped last decides where a code lands.
 */
import type { Page } from "@playwright/test";
import { enter, expect, openCart, read, signIn, test, total } from "./fixtures";

const AUTOMATIC = { "calderine.business.enables_automatic_addition_to_cart": true };
const SCANNER = { "calderine.business.barcode-scanning-method": "SCANNER" };

/** Types a code like a scanner that works as a keyboard. */
async function scan(page: Page, code: string): Promise<void> {
  // Nothing is focused here: the keys go to the element that has the focus, and the Enter that
  // ends the code would press a focused button.
  await page.keyboard.type(code);
  await page.keyboard.press("Enter");
}

test("ten products are read in a row and paid", async ({ page, world }) => {
  Object.assign(world.backOffice.data.settings, AUTOMATIC);
  // The expected total of R$ 1.528,10 is the sum of the catalogue's first ten products, so a
  // change to their prices or order changes it.
  const products = world.backOffice.data.products.slice(0, 10);
  await signIn(page);
  for (const { automationCode = "", productDescription } of products) {
    await read(page, automationCode);
    // The next code may be read only once this product is in the cart; otherwise it could be
    // missed.
    await expect(page.getByText(`Adicionado ao carrinho: ${productDescription}`)).toBeVisible();
  }
  await expect(total(page)).toContainText("R$ 1.528,10");
  // Without exact, a name matches as part of a longer one and in either case, so "Adicionar ao
  // carrinho" would fit too.
  await page.getByRole("button", { name: "Carrinho", exact: true }).tap();
  await page.getByRole("button", { name: "Pagar" }).tap();
  await page.getByRole("button", { name: "Dinheiro" }).tap();
  await expect(page.getByRole("button", { name: "Nova venda" })).toBeEnabled();
});

// Registers one test for each row; the first text becomes part of the title and keeps the titles
// apart.
for (const [where, width, height, letters] of [
  ["on a tablet", 820, 800, 16],
  ["with large letters on a narrow screen", 320, 640, 21],
] as const)
  test(`${where}, too, the camera's preview lies above the buttons`, async ({ page }) => {
    await page.setViewportSize({ width, height });
    const session = await page.context().newCDPSession(page);
    // The letter size is a setting of the browser, which Playwright reaches only through
    // Chromium's own protocol. It is set before the app is opened.
    await session.send("Page.setFontSizes", { fontSizes: { standard: letters } });
    await signIn(page);
    const button = await page.getByRole("button", { name: "Informar Manualmente" }).boundingBox();
    const preview = await page.locator("#viewfinder").boundingBox();
    // Compares the preview's lower edge, its top plus its height, with the button's upper edge.
    // Both count in pixels from the top of the window.
    expect((preview?.y ?? 0) + (preview?.height ?? 0)).toBeLessThan(button?.y ?? 0);
  });

test("an unknown code between two products is told, and costs neither of them", async ({ page, world }) => {
  Object.assign(world.backOffice.data.settings, AUTOMATIC, SCANNER);
  await signIn(page);
  await expect(page.getByText("Aponte para um código de barras")).toBeVisible();
  // Sends the three codes without a pause, so the second product arrives while the unknown code is
  // still being dealt with.
  for (const code of ["7891000100103", "0009999", "7891000100202"]) await scan(page, code);
  const notice = page.getByRole("dialog").filter({ hasText: "Produto não encontrado!" });
  await expect(notice).toContainText("0009999");
  // The Enter of a third code does not close the message unread.
  await scan(page, "7891000100301");
  await expect(notice).toBeVisible();
  await page.clock.runFor(1000);
  await page.keyboard.press("Enter");
  // 49,90 and 159,90 for the two products around the unknown code, and 299,00 for the one read
  // while the message was open: none of them is lost.
  await expect(total(page)).toContainText("R$ 508,80");
});

test("a code that is read where nothing takes it changes neither quantity nor payment", async ({
  page,
  world,
}) => {
  world.backOffice.data.settings["calderine.business.item-multiplication-enabled"] = true;
  // Enters the code at once: a scanner is faster than a test that presses keys.
  const scanIntoField = async () => {
    // insertText puts the whole code in with one input event and no key events, so the field can't
    // tell it from an entry by the pace of its keys.
    await page.keyboard.insertText("7891000100103");
    await page.keyboard.press("Enter");
  };
  await openCart(page, "1001");
  const quantity = page.getByLabel("Quantidade de Camiseta básica");
  await page.getByRole("button", { name: "Mais Camiseta básica" }).tap();
  // The button "Mais" still has the focus.
  await scan(page, "7891000100103");
  await expect(page.getByText("O leitor de códigos não é usado nesta tela.")).toBeVisible();
  await quantity.tap();
  await scanIntoField();
  // One shirt and one tap on "Mais" make 2. It would be 3 if the scanner's Enter had pressed the
  // focused button, and a huge number if the field had kept the code.
  await expect(quantity).toHaveValue("2");
  await page.clock.runFor(800);
  await page.getByRole("button", { name: "Pagar" }).tap();
  const amount = page.getByLabel("A pagar");
  await expect(amount).toHaveValue(/^R\$\s99,80$/);
  // First with the focus outside the field, then inside it; two shirts at 49,90 must still leave
  // 99,80 to pay.
  await scan(page, "7891000100103");
  await amount.tap();
  await scanIntoField();
  await expect(amount).toHaveValue(/^R\$\s99,80$/);
});

test("codes on the desk go to whatever reads in the app, or into its field", async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.goto("/");
  // In a wide window the app runs inside a frame of the desk's page. The codes lie outside that
  // frame, so they are looked up on the page and the app's buttons in the frame.
  const app = page.frameLocator("iframe");
  await enter(app);
  const codes = page.getByRole("region", { name: "Códigos" });
  const add = app.getByRole("button", { name: "Adicionar ao carrinho" });
  for (const amount of ["R$ 49,90", "R$ 99,80"]) {
    // A code is clicked only when the app is ready to read again, which in the second round is
    // after the first shirt was added.
    await expect(app.getByText("Toque para ler")).toBeVisible();
    await codes.getByRole("button", { name: "Camiseta básica" }).click();
    await add.click();
    await expect(total(app)).toContainText(amount);
  }
  await app.getByRole("button", { name: "Informar Manualmente" }).click();
  // From here the focused field takes the code, and the product opens without another button.
  await expect(app.getByLabel("Código")).toBeFocused();
  await codes.getByRole("button", { name: "Calça jeans" }).click();
  await expect(app.getByRole("heading", { name: "Calça jeans" })).toBeVisible();
});
