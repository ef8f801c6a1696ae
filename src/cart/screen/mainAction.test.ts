import { expect, test } from "vitest";
import { openCart } from "../../../sandbox/cart";
import { popupOf, tap } from "../../../sandbox/operator";
import { product } from "../../../sandbox/sale";

test("a sale that passes every check goes to its payment", async () => {
  const { app, ctrl } = await openCart({}, product());
  await ctrl.doAction();
  expect(app.screens.current?.state.name).toBe("calderine.paymentmethods");
});

test("a low battery stops everything, and a second tap asks nothing twice", async () => {
  const { app, ctrl } = await openCart({}, product());
  app.fields.batteryAtMinimum = true;
  void ctrl.doAction();
  void ctrl.doAction();
  expect(`${popupOf(app).request.message}`).toContain("O nível da bateria está baixo.");
  await tap(app, "OK");
  expect([app.popups.layers.length, app.screens.current?.state.name]).toEqual([0, "calderine.cart"]);
});

test("what a check refuses is told as a warning or an error, and the sale can be tried again", async () => {
  const { app, cart, ctrl } = await openCart({}, product({ restrictions: [{ type: "SALE_RESTRICTION" }] }));
  await ctrl.doAction();
  expect(popupOf(app).request).toMatchObject({ title: "Aviso" });
  await tap(app, "OK");

  cart.customer = { document: "39053344705", documentType: "CPF" };
  app.fields.maximumSaleValue = 9;
  await ctrl.doAction();
  expect(popupOf(app).request).toMatchObject({
    title: "Erro",
    message: "Compra atual excede o limite fiscal de R$ 9.00 e não pode ser efetuada!",
  });
  await tap(app, "OK");
  app.fields.maximumSaleValue = 10;
  await ctrl.doAction();
  expect(app.screens.current?.state.name).toBe("calderine.paymentmethods");
});
