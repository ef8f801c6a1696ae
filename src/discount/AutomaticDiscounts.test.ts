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

test.each([
  ["VALUE", 10, [5, 10, 10]],
  ["PERCENT", 10, [10, 10, 10]],
])("what an operator takes off the whole sale follows the goods: %s %d", async (type, value, expected) => {
  const { cart, ctrl } = await openCart(
    { item_multiplication_enabled: true },
    product({ unitValue: 50, quantitySold: 2 }),
  );
  const [shirts] = cart.fiscalItems;
  ctrl.app.cartService.replaceDiscount({ source: "COUPON", value: 7 });
  ctrl.app.cartService.replaceDiscount({ source: "RULE", type, value });
  const seen = [ctrl.decrementInCart, ctrl.incrementInCart, ctrl.incrementInCart].map((tap) => {
    tap.call(ctrl, shirts);
    return cart.discounts.map((each) => each.value);
  });
  expect(seen).toEqual(expected.map((left) => [7, left]));
  ctrl.app.cartService.removeAllItems();
  expect(cart.discounts.map(({ source }) => source)).toEqual(["COUPON"]);
});

test("what was given on the whole sale goes with its goods, and stays with an order", async () => {
  const { app, cart, ctrl, world } = await openCart(
    { promotion_engine_enabled: true },
    product({ unitValue: 349.9 }),
    product({ productCode: "1002", unitValue: 39.9 }),
  );
  const { cartService } = app;
  const given = () => cart.discounts.flatMap(({ source, value }) => (source === "RULE" ? value : []));
  const after = async (change: () => void) => {
    change();
    await world.clock.advance(5000);
    return given();
  };
  cartService.replaceDiscount({ source: "RULE", type: "VALUE", value: 20 });
  cartService.addItem(product({ productCode: "1003", unitValue: 500 }));
  expect(await after(() => ctrl.decrementInCart(cart.fiscalItems[2]))).toEqual([20]);
  const [, socks] = cart.fiscalItems;
  const retype = () => {
    ctrl.markAsProcessingTotalValue(socks);
    for (const text of ["", "1"]) ctrl.typeQuantity(socks, text);
    ctrl.updateQuantityInCart();
  };
  expect(await after(retype)).toEqual([20]);
  // The promotion engine has returned this discount by now.
  expect(await after(() => ctrl.decrementInCart(cart.fiscalItems[0]))).toEqual([2.05]);
  expect(cart.totalValue).toBe(37.85);
  expect(await after(() => ctrl.incrementInCart(socks))).toEqual([4.09]);
  cartService.removeAllItems();
  expect(given()).toEqual([]);

  cartService.initCart();
  for (const _ of "12") cartService.addItem(product({ orderNumber: "8" }));
  cartService.addDiscount({ source: "RULE", value: 3 });
  expect(await after(() => ctrl.decrementInCart(cart.fiscalItems[0]))).toEqual([3]);
});
