import { expect, openCart, test, total } from "./fixtures";

test("a discount beyond the operator's own limit is allowed by a supervisor", async ({ page, world }) => {
  Object.assign(world.backOffice.data.settings, {
    "calderine.business.enable-manual-discount": true,
    "calderine.business.item-multiplication-enabled": true,
  });
  const tap = (name: string) => page.getByRole("button", { name, exact: true }).tap();
  await openCart(page, "1002");
  await tap("Mais Calça jeans");
  await tap("Opções de Calça jeans");
  await tap("Descontos");
  await expect(page.getByText("7 - Peça de mostruário")).toBeVisible();
  await tap("incluir");
  await tap("Percentual");
  const percentage = page.getByLabel("Informe o percentual do desconto:");
  await percentage.fill("26");
  await tap("Incluir Descontos");
  await expect(page.getByText("Valor do desconto supera o permitido!")).toBeVisible();
  await tap("OK");

  await percentage.fill("20");
  await tap("Incluir Descontos");
  await expect(page.getByText("O pedido não foi autorizado")).toBeVisible();
  await tap("Ok");
  await page.getByLabel("Usuário").fill("supervisor");
  await page.getByLabel("Senha").fill("1234");
  await tap("Autorizar");
  await expect(page.getByText("Desconto: R$ 63,96")).toBeVisible();
  // The supervisor has allowed it for two pairs, not for more.
  await expect(page.getByRole("button", { name: "Mais Calça jeans" })).toBeDisabled();
  await tap("Menos Calça jeans");
  await expect(total(page)).toContainText("R$ 127,92");
});

test("with a promotion engine the whole sale gets its discount before it is paid", async ({
  page,
  world,
}) => {
  Object.assign(world.backOffice.data.settings, {
    "calderine.business.enable-manual-discount": true,
    "calderine.business.promotion-engine-enabled": true,
  });
  const tap = (name: string) => page.getByRole("button", { name, exact: true }).tap();
  await openCart(page, "1002");
  await tap("FINALIZAR");
  await tap("Seguir sem aplicar desconto");
  await tap("+ Desconto cupom");
  await tap("incluir");
  await page.getByLabel("Informe o valor do desconto:").fill("990");
  await tap("Incluir Descontos");
  await expect(page.getByText("Descontos: R$ 9,90")).toBeVisible();
  await tap("Pagar");
  await expect(page.getByRole("heading", { name: "Formas de pagamento", level: 1 })).toBeVisible();
  await expect(total(page)).toContainText("R$ 150,00");
});
