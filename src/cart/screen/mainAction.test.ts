import { expect, test } from "vitest";
import { openCart } from "../../../sandbox/cart";
import { settled } from "../../../sandbox/devices/handClock";
import { popupOf, tap } from "../../../sandbox/operator";
import { product } from "../../../sandbox/sale";
import type { Business } from "../../foundation/Business";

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

test.each<[question: string, Partial<Business>]>([
  ["Cliente Fiscal CPF - 39053344705 informado, deseja reutiliza-lo?", { cpf_in_note: true }],
  ["Cupons de Troca / Presente", { enable_editing_of_exchange_coupon_quantity: true }],
])("'%s' ends with the session when nobody answers, and asks no other", async (question, business) => {
  const { app, cart, ctrl } = await openCart(business, product());
  cart.fiscalCustomer = { document: "39053344705", documentType: "CPF" };
  void ctrl.doAction();
  await settled();
  expect(popupOf(app).request.title).toBe(question);
  app.events.emit("IdleTimeout");
  await expect.poll(() => popupOf(app).request.message).toBe("Sessão expirada!");
  expect([app.popups.layers.length, app.screens.current?.state.name]).toEqual([1, "login"]);
});
