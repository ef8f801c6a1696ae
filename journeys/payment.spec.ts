import { expect, openCart, test, total } from "./fixtures";

test("cash is paid with a note too large, and the change stays in sight", async ({ page }) => {
  await openCart(page, "1001");
  await page.getByRole("button", { name: "Pagar" }).tap();
  const amount = page.getByLabel("A pagar");
  await expect(amount).toHaveValue(/^R\$\s49,90$/);
  await amount.tap();
  await page.keyboard.type("10000");
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "Dinheiro" }).dblclick();
  await expect(page.getByText("O fechamento da venda ainda não está disponível.")).toBeVisible();
  await expect(total(page)).toContainText(/TROCO:\s+R\$\s50,10/);
  await page.getByRole("button", { name: "Voltar à venda" }).tap();
  await expect(page.getByText("Valor total estornado: R$ 49,90")).toBeVisible();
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
  await expect(page.getByText("O fechamento da venda ainda não está disponível.")).toBeVisible();
  await expect(total(page)).toContainText("R$ 49,90");
});
