import {
  books,
  button,
  expect,
  fillCart,
  identify,
  openCart,
  openOrders,
  retrieve,
  signIn,
  test,
  total,
} from "./fixtures";

test("a sale is left as an order, then taken up again and paid", async ({ page, world }) => {
  world.backOffice.data.settings["calderine.business.allow-generate-order"] = true;
  await openCart(page, "1001");
  await identify(page);
  await button(page, "Gerar Pedido").tap();
  await expect(page.getByText("Pedido: 1001 gerado com sucesso!")).toBeVisible();
  await button(page, "OK").tap();
  await expect(total(page)).toContainText("R$ 0,00");

  await openOrders(page);
  await retrieve(page, "1001");
  await button(page, "Pagar").tap();
  await button(page, "Débito").tap();
  await expect(button(page, "Nova venda")).toBeEnabled();
  expect(await books(page)).toEqual(["card 49.9 confirmed"]);
});

test("an order is separated and its customer told; it is paid, packed, and handed over with its note", async ({
  page,
  world,
}) => {
  world.backOffice.data.settings["calderine.business.fiscal-cart.order-operations"] = "READY_TO_PACK=V2";
  await signIn(page);
  await openOrders(page);
  await retrieve(page, "514");
  await button(page, "Finalizar separação").tap();
  await expect(page.getByText("Mensagem enviada para o cliente!")).toBeVisible();
  await button(page, "OK").tap();

  await openOrders(page);
  await retrieve(page, "514");
  await button(page, "Pagar").tap();
  await button(page, "Débito").tap();
  await button(page, "Nova venda").tap();
  await button(page, "OK").tap();

  await openOrders(page);
  await retrieve(page, "514");
  await button(page, "Finalizar separação").tap();
  await button(page, "Imprimir").tap();
  await expect(page.getByText("Documento impresso na impressora")).toBeVisible();
  const order = world.backOffice.data.orders.find(({ orderNumber }) => orderNumber === "514");
  expect(order?.status).toBe("DELIVERED");
  expect(await books(page)).toEqual(["card 89.8 confirmed"]);
});

test("goods that an order has on the shop floor are scanned before it is paid", async ({ page, world }) => {
  world.backOffice.data.settings["calderine.business.scan-order-sold-in-store-items"] = true;
  await signIn(page);
  await openOrders(page);
  await retrieve(page, "501");
  await button(page, "Adicionar produtos").tap();
  await fillCart(page, "1001");
  await button(page, "Pagar").tap();
  await expect(page.getByText("Calça jeans")).toBeVisible();
  await page.getByRole("contentinfo").getByRole("button", { name: "Voltar" }).tap();

  await button(page, "Voltar aos produtos").tap();
  await fillCart(page, "1002");
  await button(page, "Pagar").tap();
  await button(page, "Débito").tap();
  await expect(button(page, "Nova venda")).toBeEnabled();
  expect(await books(page)).toEqual(["card 209.8 confirmed"]);
});
