/*
 * Checks on the till's screen how a campaign, a coupon and cashback change what a customer pays.
 * The tests switch these features on in the back office's settings before they open a cart, then
 * tap like an operator and compare the total with the expected sum. The cashback test also reads
 * the back office's books, where a use that was taken back stays beside the one that held.
 */
import { button, expect, identify, openCart, test, total } from "./fixtures";

test("a campaign for three shirts is lost with one of them, and seen again", async ({ page, world }) => {
  Object.assign(world.backOffice.data.settings, {
    "calderine.business.campaign-enabled": true,
    "calderine.business.item-multiplication-enabled": true,
  });
  await openCart(page, "1001");
  // The cart opens with one shirt at R$ 49,90. The third brings 149,70 less the campaign's 10,00,
  // so 139,70; without it the plain 99,80 is due again. Waiting for the sum after a tap keeps the
  // next tap from overtaking the change.
  for (const [name, sum] of [
    ["Mais Camiseta básica", "R$ 99,80"],
    ["Mais Camiseta básica", "R$ 139,70"],
    ["Menos Camiseta básica", "R$ 99,80"],
    ["Mais Camiseta básica", "R$ 139,70"],
  ] as const) {
    await button(page, name).tap();
    await expect(total(page)).toContainText(sum);
  }
  await expect(page.getByText("Desconto: R$ 10,00")).toBeVisible();
  await button(page, "Pagar").tap();
  await button(page, "Dinheiro").tap();
  await expect(button(page, "Nova venda")).toBeEnabled();
  await expect(total(page)).toContainText("R$ 139,70");
});

test("a coupon that the promotion engine knows lowers the sale until it is taken off", async ({
  page,
  world,
}) => {
  Object.assign(world.backOffice.data.settings, {
    "calderine.business.promotion-engine-enabled": true,
    "calderine.business.discount-coupon-mode": "CUPOM",
  });
  await openCart(page, "1001");
  // Waits for the engine's answer: a tap before it is lost.
  await expect(button(page, "FINALIZAR")).toBeEnabled();
  await identify(page, "98765432100");
  await expect(button(page, "FINALIZAR")).toBeEnabled();
  await button(page, "Adicionar Cupom").tap();
  await page.getByPlaceholder("Informe o cupom de desconto").fill("3030");
  // A promise runs its executor at once, so this empty function is replaced by the real resolver
  // before the route is set up.
  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  // Set up after the customer is identified, so that only calls from here on are held. Without the
  // delay a quick answer could remove the text "Buscando descontos..." before it is seen.
  await page.route("**/v1/promotion/", async (call) => {
    await answered;
    await call.continue();
  });
  await button(page, "Pesquisar").tap();
  await expect(button(page, "Buscando descontos...")).toBeDisabled();
  answer();
  await expect(total(page)).toContainText("R$ 44,90");
  await page.getByRole("button", { name: "Cupons" }).tap();
  await page.getByRole("button", { name: "Remover" }).tap();
  await page.getByRole("dialog").filter({ hasText: "Deseja remover" }).getByText("OK").tap();
  await expect(total(page)).toContainText("R$ 49,90");
  await expect(button(page, "FINALIZAR")).toBeEnabled();
});

test("cashback pays for a part of the sale, and comes back when the card is refused", async ({
  page,
  world,
}) => {
  const { data } = world.backOffice;
  Object.assign(data.settings, {
    "calderine.business.payment_methods_with_cashback": "CREDIT",
    "calderine.business.item-multiplication-enabled": true,
  });
  const trousers = data.products.find(({ productCode }) => productCode === "1002");
  // Less R$ 30,00 of cashback this price ends in ,51, which the card reader refuses.
  Object.assign(trousers ?? {}, { unitValue: 160.51 });
  // A function, because the entries grow during the test and have to be read anew at both checks.
  const uses = () => data.books.entries.flatMap((each) => (each.provider === "cashback" ? each.state : []));

  await openCart(page, "1002");
  await identify(page, "52998224725", "Valor cashback: R$ 30.00");
  await button(page, "Pagar").tap();
  await button(page, "Crédito + Cashback").tap();
  await expect(total(page)).toContainText("R$ 130,51");
  await expect(page.getByText("CARTAO RECUSADO")).toBeVisible();
  await button(page, "OK").tap();
  // The refusal gives the cashback back, so the full price is due again. The \s also matches a
  // no-break space, as currency formatting may put one after R$.
  await expect(page.getByLabel("A pagar")).toHaveValue(/^R\$\s160,51$/);
  expect(uses()).toEqual(["undone"]);

  await button(page, "Carrinho").tap();
  // Two pairs cost 321,02, less 30,00 of cashback 291,02: a sum that no longer ends in ,51, so the
  // card is accepted.
  await button(page, "Mais Calça jeans").tap();
  await button(page, "Pagar").tap();
  await button(page, "Crédito + Cashback").tap();
  await expect(button(page, "Nova venda")).toBeEnabled();
  await expect(total(page)).toContainText("R$ 291,02");
  expect(uses()).toEqual(["undone", "confirmed"]);
});
