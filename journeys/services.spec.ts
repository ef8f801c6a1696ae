/*
 * Sells what isn't a plain product: a warranty beside a phone, a top-up of a mobile, and leave to
 * drive out of the car park. A setting of the back office switches the service on before the till
 * is opened. The tests then walk through its screens up to the payment or beyond, and check the
 * books, the stored sale or the number of receipts.
 */
import { books, button, drag, expect, identify, openCart, openSearch, read, signIn, test } from "./fixtures";

test("a phone is sold with a warranty of a year, to a customer with an address", async ({ page, world }) => {
  world.backOffice.data.settings["calderine.business.enable-additional-services"] = true;
  await openSearch(page);
  await page.getByLabel("Código").fill("4001");
  await page.getByLabel("Código").press("Enter");
  await button(page, "Adicionar ao carrinho").tap();
  await page.getByRole("dialog").getByRole("textbox").fill("490154203237518");
  await button(page, "OK").tap();
  await expect(page.getByText("+12 Meses | GARANTIA ESTENDIDA")).toBeVisible();
  // Several warranties may be offered; the first is the one of 12 months that is checked at the
  // end.
  await button(page, "Selecione").first().tap();
  await expect(page.getByText("1 selecionados")).toBeVisible();
  await button(page, "Confirmar").tap();

  // A swipe opens the product's options, except while the buttons of its services are shown.
  const { y = 0 } = (await page.getByRole("heading", { name: "Celular" }).boundingBox()) ?? {};
  // The first tap shows the services' buttons and the second hides them. The same swipe to the
  // left, from 220 to 60, must open nothing in between and the options afterwards; "Fechar" then
  // closes these.
  await page.getByText("ver garantias").tap();
  await drag(page, y + 5, 220, 60);
  await expect(page.getByRole("dialog")).toHaveCount(0);
  await page.getByText("ver garantias").tap();
  await drag(page, y + 5, 220, 60);
  await button(page, "Fechar").tap();

  // The first "Pagar" only brings up the notice about the warranty. The customer is identified
  // after it, and the second "Pagar" leads to the payment.
  await button(page, "Pagar").tap();
  await expect(page.getByText("Produto com garantia estendida.")).toBeVisible();
  await button(page, "OK").tap();
  await identify(page);
  await button(page, "Pagar").tap();
  await button(page, "Débito").tap();
  await expect(button(page, "Nova venda")).toBeEnabled();
  // 1.899,00 for the phone and 189,90 for the warranty, paid in one sum.
  expect(await books(page)).toEqual(["card 2088.9 confirmed"]);
  // The warranty is stored under the phone it belongs to, not as a product beside it.
  expect(world.backOffice.data.sales[0]?.sale.fiscalItems).toMatchObject([
    { productCode: "4001", nonFiscalItems: [{ externalCode: "EXT-G12", value: 189.9 }] },
  ]);
});

test("a phone is topped up once its credit is paid", async ({ page, world }) => {
  world.backOffice.data.settings["calderine.business.mobile-recharge-enabled"] = true;
  await signIn(page);
  await button(page, "Menu").tap();
  await button(page, "Recarga Digital").tap();
  await page.getByRole("button", { name: "R$ 20,00" }).tap();
  for (const field of ["Número do telefone", "Confirmação do número"])
    await page.getByLabel(field).pressSequentially("11987654321");
  await button(page, "Confirmar").tap();
  await button(page, "Efetuar pagamento").tap();
  await button(page, "Dinheiro").tap();
  // The top-up follows the payment and takes time on the page's clock, which the test has to move
  // on itself.
  await page.clock.runFor(2000);
  await expect(button(page, "Nova venda")).toBeEnabled();
  // The books list this payment under "card" although it was made with "Dinheiro".
  expect(await books(page)).toEqual(["card 20 confirmed"]);
});

test("who has bought enough leaves the car park, and its receipt is printed with that of the sale", async ({
  page,
  world,
}) => {
  Object.assign(world.backOffice.data.settings, {
    "calderine.business.enable-parking-service": true,
    "calderine.business.parking-sale-value": 100,
  });
  // At 159,90 the trousers lie above the 100 that the parking service asks for.
  await openCart(page, "1002");
  await button(page, "Pagar").tap();
  await button(page, "Débito").tap();
  await button(page, "Validar ticket").tap();
  await button(page, "OK").tap();
  await expect(page.getByRole("heading", { name: "Validação de Ticket Estacionamento" })).toBeVisible();
  await read(page, "E1002003001$07");
  await expect(page.getByText("Saída autorizada.")).toBeVisible();
  await button(page, "OK").tap();
  await button(page, "Voltar").tap();
  // One button is for the sale's receipt and one for that of the car park.
  await expect(button(page, "Documento")).toHaveCount(2);
  await button(page, "Nova venda").tap();
  await button(page, "OK").tap();
  await expect(page.getByText("R$ 0,00")).toBeVisible();
});
