import { books, button, expect, openCart, signIn, test } from "./fixtures";

test("two vouchers and a card pay a sale together", async ({ page }) => {
  await openCart(page, "1002");
  await button(page, "Pagar").tap();
  await button(page, "Vale Troca").tap();
  await button(page, "Buscar CPF").tap();
  await page.getByLabel("Digite o CPF do cliente").fill("52998224725");
  await button(page, "CONFIRMAR").tap();
  for (const value of ["30,00", "50,00"]) await page.getByRole("button", { name: value }).tap();
  await expect(page.getByText("2 Vouchers selecionados")).toBeVisible();
  await button(page, "Utilizar").tap();
  await expect(page.getByLabel("A pagar")).toHaveValue(/79,90/);
  await button(page, "Débito").tap();
  await expect(button(page, "Nova venda")).toBeEnabled();
  expect(await books(page)).toEqual(["voucher 30 confirmed", "voucher 50 confirmed", "card 79.9 confirmed"]);
});

test("a gift card covers a part of the sale, as the operator agrees", async ({ page }) => {
  await openCart(page, "1001");
  await button(page, "Pagar").tap();
  await button(page, "Cartão Presente").tap();
  await button(page, "Cartão Presente Digitado").tap();
  await page.getByLabel("Código do CPR").fill("700100000000000000027");
  await page.getByLabel("Senha").fill("1234");
  await button(page, "Pagar agora").tap();
  await expect(page.getByText("Saldo do cartão é R$ 20,00")).toBeVisible();
  await button(page, "OK").tap();
  await page.clock.runFor(2000);
  await expect(page.getByLabel("A pagar")).toHaveValue(/29,90/);
  await button(page, "Dinheiro").tap();
  await page.clock.runFor(2000);
  await expect(button(page, "Nova venda")).toBeEnabled();
  expect(await books(page)).toEqual(["giftcard 20 confirmed"]);
});

test("a gift card is made for somebody else, and paid", async ({ page, world }) => {
  const { data } = world.backOffice;
  data.settings["calderine.business.giftcard-recharge-methods"] = "VIRTUAL_CARD";
  await signIn(page);
  await button(page, "Menu").tap();
  await button(page, "Cartão de Presente").tap();
  await button(page, "Cartão de presente virtual").tap();
  await button(page, "Tema 2").tap();
  await expect(page.getByText("2 de 3")).toBeVisible();
  await button(page, "Próximo").tap();
  for (let taps = 0; taps < 2; taps++) await button(page, "+ R$ 25").tap();
  await button(page, "Próximo").tap();
  await page.getByLabel("E-mail - Obrigatório").first().fill("ana@example.com");
  await page.getByLabel("CPF - Obrigatório").fill("52998224725");
  await page.getByLabel("E-mail - Obrigatório").last().fill("bia@example.com");
  await button(page, "Realizar Recarga").tap();
  await button(page, "Efetuar pagamento").tap();
  await button(page, "Débito").tap();
  await expect(button(page, "Nova venda")).toBeEnabled();
  expect(await books(page)).toEqual(["card 50 confirmed"]);
  expect(data.giftCards.at(-1)?.loads).toMatchObject([{ value: 50, state: "confirmed" }]);
});
