import { expect, test } from "vitest";
import { openCart } from "../../sandbox/cart";
import { openSale, product, receive } from "../../sandbox/sale";
import { disturb } from "../../sandbox/steer";

const employee = { documentType: "CPF", document: "11144477735", employeeDiscountPercentage: 10 };

test.each([
  [123.45, 12.34],
  [12.3, 1.23],
  [0.05, 0],
])("of R$ %d an employee keeps R$ %d, and no fraction of a cent", async (unitValue, value) => {
  const { app, cart, sale } = openSale();
  cart.customer = employee;
  await app.automaticDiscounts.change(() => sale.addItem(product({ unitValue })));
  expect(cart.discounts).toEqual([{ source: "EMPLOYEE", factor: 10, value, sequenceId: 0 }]);
  await app.automaticDiscounts.change();
  expect(cart.discounts).toHaveLength(1);
});

test.each(["an order", "a sale that has received a payment"])(
  "%s keeps the discounts it has",
  async (what) => {
    const { app, cart, sale } = openSale();
    const { automaticDiscounts } = app;
    sale.addItem(product({ unitValue: 100, discounts: [{ source: "CAMPAING", value: 20 }] }));
    sale.addDiscount({ source: "EMPLOYEE", value: 5 });
    sale.updateCartTotalValue();
    cart.customer = employee;
    if (what === "an order") cart.orderRetrieved = true;
    else receive(app, 10);
    automaticDiscounts.takeBack();
    automaticDiscounts.removeLoyaltyDiscounts();
    await automaticDiscounts.change(() => sale.updateFreightValue(1));
    expect([cart.totalValue, automaticDiscounts.running]).toEqual([76, false]);
  },
);

test("a price that is refused fails at once, and the discounts are sought all the same", () => {
  const { cart, sale } = openSale();
  sale.addItem(product({ discounts: [{ source: "RULE", value: 6 }] }));
  cart.customer = employee;
  const line = cart.fiscalItems[0] as (typeof cart.fiscalItems)[0];
  expect(() => sale.updateItemPrice(line, 4, "1", "supervisor", {})).toThrow("Desconto inválido");
  expect(cart.totalValue).toBe(3.6);
});

test("who types a coupon while discounts are sought is not held up, and keeps it", async () => {
  const { app, cart, ctrl, world } = await openCart({ promotion_engine_enabled: true }, product());
  await disturb(world, { path: "/v1/promotion", delay: 5000 });
  cart.customer = employee;
  void ctrl.insertCoupon();
  await world.clock.advance(2000);
  expect([app.automaticDiscounts.running, app.busy.text]).toEqual([true, undefined]);
  app.cartService.replaceDiscount({ source: "COUPON", value: 2 });
  await world.clock.advance(6000);
  expect(cart).toMatchObject({ totalValue: 7, discounts: [{ source: "COUPON" }, { source: "EMPLOYEE" }] });
});
