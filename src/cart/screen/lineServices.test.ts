import { expect, test } from "vitest";
import { openCart } from "../../../sandbox/cart";
import { settled } from "../../../sandbox/devices/handClock";
import { popupOf, tap } from "../../../sandbox/operator";
import { product } from "../../../sandbox/sale";
import { disturb } from "../../../sandbox/steer";

const warranty = { nonFiscalOperationType: "EXTENDED_WARRANTY", value: 5 };

test("a service leaves the sale, and the rest is numbered anew", async () => {
  const { cart, ctrl } = await openCart({}, product({ nonFiscalItems: [warranty] }), product());
  const [first, second] = ctrl.items;
  expect([cart.totalValue, second.sequenceId]).toEqual([25, 3]);
  ctrl.deleteService(first, first.nonFiscalItems?.[0] ?? warranty);
  expect([cart.totalValue, second.sequenceId, first.nonFiscalItems]).toEqual([20, 2, undefined]);
});

test("what is sold with a product can be listed", async () => {
  const service = { ...warranty, description: "Garantia", warrantyPeriod: 12, automationCode: "789" };
  const { app, ctrl } = await openCart({}, product({ nonFiscalItems: [service] }));
  void ctrl.additionalServices(ctrl.items[0]);
  const { ctrl: shown, title } = popupOf(app).request;
  expect([title, shown]).toMatchObject([
    "Serviços",
    { list: [{ name: "Garantia + 12 Meses", code: "789", value: "R$\u00a05,00" }] },
  ]);
});

test.each([
  [{ status: 200 as const, body: { services: [warranty] } }, "calderine.servicesale", undefined],
  [{ status: 200 as const, body: { services: [{ value: "?" }] } }, "calderine.cart", undefined],
  [{ status: 500 as const, body: { message: "Fora do ar" } }, "calderine.cart", "Fora do ar"],
])("the services on offer: %o", async (answer, screen, warning) => {
  const { world, app, ctrl } = await openCart({ item_multiplication_enabled: true }, product());
  await disturb(world, { path: "/v1/warranty/search", ...answer });
  const done = ctrl.updateAdditionalServices(ctrl.items[0]);
  await settled();
  if (warning) {
    expect(popupOf(app).request.message).toBe(warning);
    await tap(app, "OK");
  }
  await done;
  expect(app.screens.current?.state.name).toBe(screen);
});

test("a line with several units gets no warranty, which would be one for all of them", async () => {
  const { app, ctrl } = await openCart(
    { additional_services: true, item_multiplication_enabled: true },
    product({ productCode: "4004", serviceItemsAvailable: true, quantitySold: 2 }),
  );
  void ctrl.updateAdditionalServices(ctrl.items[0]);
  await settled();
  expect([app.screens.current?.state.name, popupOf(app).request.message]).toEqual([
    "calderine.cart",
    expect.stringContaining("Cada garantia vale para uma unidade."),
  ]);
});
