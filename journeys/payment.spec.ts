import { books, button, expect, openCart, signIn, test, total } from "./fixtures";

test("cash is paid with a note too large, and the change stays in sight", async ({ page }) => {
  await openCart(page, "1001");
  await page.getByRole("button", { name: "Pagar" }).tap();
  const amount = page.getByLabel("A pagar");
  await expect(amount).toHaveValue(/^R\$\s49,90$/);
  await amount.tap();
  await page.keyboard.type("10000");
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "Dinheiro" }).dblclick();
  const nextSale = page.getByRole("button", { name: "Nova venda" });
  await expect(nextSale).toBeEnabled();
  // A screen reader says the title that has the focus.
  await expect(page.getByRole("heading", { name: "Venda concluída" })).toBeFocused();
  const change = page.getByText(/^TROCO: R\$\s50,10$/);
  await expect(change).toBeVisible();
  await nextSale.tap();
  // The question doesn't cover the change.
  const question = await page.getByRole("dialog").boundingBox();
  expect((question?.y ?? 0) + (question?.height ?? 999)).toBeLessThanOrEqual(
    (await change.boundingBox())?.y ?? 0,
  );
  await page.getByRole("button", { name: "OK" }).tap();
  await expect(change).toBeHidden();
  await expect(total(page)).toContainText(/Total\s*R\$\s0,00/);
});

test("a sale is paid in two parts, given up after the first, and paid anew", async ({ page }) => {
  await openCart(page, "1001");
  const pay = page.getByRole("button", { name: "Pagar" });
  const amount = page.getByLabel("A pagar");
  const cash = page.getByRole("button", { name: "Dinheiro" });
  const payFirstPart = async () => {
    await pay.tap();
    await expect(page.getByText("Recebido: R$ 0,00")).toBeVisible();
    await amount.tap();
    await page.keyboard.type("2000");
    await cash.tap();
    await expect(page.getByText("Recebido: R$ 20,00")).toBeVisible();
    await expect(amount).toHaveValue(/^R\$\s29,90$/);
  };

  await payFirstPart();
  await page.getByRole("button", { name: "Cancelar Pagamentos" }).tap();
  await expect(page.getByText("Total em dinheiro para devolução: R$ 20")).toBeVisible();
  await page.getByRole("button", { name: "OK" }).tap();
  await expect(page.getByText("Valor total estornado: R$ 20,00")).toBeVisible();
  await page.getByRole("button", { name: "OK" }).tap();

  await payFirstPart();
  await cash.tap();
  await expect(page.getByRole("button", { name: "Nova venda" })).toBeEnabled();
  await expect(total(page)).toContainText("R$ 49,90");
});

test("a browser asks before its way back leads out of a sale, until that is paid", async ({ page }) => {
  const tap = (name: string) => page.getByRole("button", { name, exact: true }).tap();
  const stay = async () => {
    const question = page.waitForEvent("dialog");
    void page.goBack().catch(() => {});
    await (await question).dismiss();
  };
  await signIn(page, "operador", "/?device=browser");
  await page.getByLabel("Código").fill("1001");
  await page.keyboard.press("Enter");
  await tap("Adicionar ao carrinho");
  await stay();
  await tap("Carrinho");
  await tap("Pagar");
  await page.getByLabel("A pagar").tap();
  await page.keyboard.type("2000");
  await tap("Dinheiro");
  await expect(page.getByText("Recebido: R$ 20,00")).toBeVisible();
  await stay();
  await tap("Dinheiro");
  await expect(page.getByRole("button", { name: "Nova venda" })).toBeEnabled();
  await page.goBack();
  await expect(page).toHaveURL("about:blank");
});

test("the second tap of an impatient finger on 'Pagar' chooses no way to pay", async ({ page, world }) => {
  world.backOffice.data.settings["calderine.business.available-payment-methods"] =
    "CREDIT CREDIT_WITH_INSTALMENTS DEBIT CHECK CASH";
  await openCart(page, "1001");
  const pay = page.getByRole("button", { name: "Pagar" });
  const hit = await pay.evaluate(async (button: HTMLElement) => {
    const { x, y } = button.getBoundingClientRect();
    button.click();
    while (!document.querySelector(".methods button")) await new Promise(requestAnimationFrame);
    return document.elementFromPoint(x + 20, y + 20)?.closest("button")?.textContent;
  });
  expect(hit).toBeUndefined();
});

test("a refused card costs nothing, and the next one pays the rest", async ({ page }) => {
  await openCart(page, "1001");
  await page.getByRole("button", { name: "Pagar" }).tap();
  const amount = page.getByLabel("A pagar");
  await amount.tap();
  await page.keyboard.type("2051");
  await page.getByRole("button", { name: "Crédito", exact: true }).tap();
  await expect(page.getByText("INSIRA O CARTAO")).toBeVisible();
  await expect(page.getByText("CARTAO RECUSADO")).toBeVisible();
  await page.getByRole("button", { name: "OK" }).tap();

  await amount.tap();
  await page.keyboard.type("2000");
  await page.getByRole("button", { name: "Dinheiro" }).tap();
  await expect(page.getByText("Recebido: R$ 20,00")).toBeVisible();
  await page.getByRole("button", { name: "Débito" }).dblclick();
  await expect(page.getByRole("button", { name: "Nova venda" })).toBeEnabled();
  expect(await books(page)).toEqual(["card 29.9 confirmed"]);
});

test("a card that has paid a part is given back when the app is closed before the rest", async ({ page }) => {
  await openCart(page, "1001");
  await page.getByRole("button", { name: "Pagar" }).tap();
  await page.getByLabel("A pagar").tap();
  await page.keyboard.type("2000");
  await page.getByRole("button", { name: "Débito" }).tap();
  await expect(page.getByText("Recebido: R$ 20,00")).toBeVisible();
  expect(await books(page)).toEqual(["card 20 open"]);
  await page.reload();
  await expect(page.getByLabel("Usuário")).toBeVisible();
  await expect.poll(() => books(page)).toEqual(["card 20 undone"]);
});

test("with large letters on a narrow screen the amount to pay is whole", async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 640 });
  const session = await page.context().newCDPSession(page);
  await session.send("Page.setFontSizes", { fontSizes: { standard: 21 } });
  await openCart(page, "1003", "1003", "1003", "1003");
  await button(page, "Pagar").tap();
  const amount = page.getByLabel("A pagar");
  await expect(amount).toHaveValue(/1\.196,00/);
  expect(await amount.evaluate((field) => field.scrollWidth - field.clientWidth)).toBe(0);
});
