import { expect, test } from "vitest";
import { openSale, product, receive } from "../../../sandbox/sale";
import type { CartDiscount } from "../CartDiscount";
import { roundTotal } from "./totals";

test.each([
  [1.005, 1],
  [0.125, 0.13],
  [2.675, 2.67],
  [-0.125, -0.13],
  [0.1 + 0.2, 0.3],
])("the total rounds %d to %d", (value, rounded) => {
  expect(roundTotal(value)).toBe(rounded);
});

test.each<[name: string, discounts: Partial<CartDiscount>[], total: number, discount: number]>([
  ["none", [], 130, 0],
  ["of the products alone", [{ type: "PERCENT", value: 10 }], 120, 10],
  ["no more than the others left", [{ type: "PERCENT", value: 10 }, { value: 125 }], 0, 130],
  ["in their order", [{ value: 125 }, { type: "PERCENT", value: 10 }], 0, 130],
])("discounts of the sale: %s", (_name, discounts, total, discount) => {
  const { sale, cart } = openSale();
  sale.addItem(product({ unitValue: 100, nonFiscalItems: [{ value: 10 }] }));
  for (const each of discounts) sale.addDiscount({ source: "COUPON", value: 0, ...each });
  sale.updateFreightValue(15);
  sale.updateFreightValue(20);
  expect(cart).toMatchObject({ totalValue: total, totalDiscount: discount });
  expect(cart.nonFiscalItems).toMatchObject([{ sequenceId: "3", value: 20 }]);
});

test("discounts go by where they come from, or all at once", () => {
  const { sale, cart } = openSale();
  sale.addItem(product({ discounts: [{ source: "RULE", value: 1 }] }));
  for (const source of ["PLAN", "COUPON", "PLAN"]) sale.addDiscount({ source, value: 1 });
  sale.undoPlanDiscount();
  sale.updateCartTotalValue();
  expect([cart.totalValue, cart.totalDiscount]).toEqual([8, 1]);
  const lists = [cart.discounts, cart.fiscalItems[0].discounts];
  sale.undoDiscounts();
  expect([cart.totalValue, cart.fiscalItems[0].totalExhib]).toEqual([10, 10]);
  expect(lists).toEqual([[], []]);
});

test("a discount takes the place of those from its source, or leaves all as it was", () => {
  const { app, sale, cart } = openSale();
  sale.addItem(product());
  for (const value of [5, 2]) sale.replaceDiscount({ source: "RULE", value });
  receive(app, 7);
  for (const value of [4, -1, Number.NaN])
    expect(() => sale.replaceDiscount({ source: "RULE", value })).toThrow("Desconto inválido");
  expect(cart).toMatchObject({ totalValue: 8, totalDiscount: 2, discounts: [{ value: 2 }] });
});

test("change in cash stays on show until its payment is gone", () => {
  const { sale, cart } = openSale();
  sale.addItem(product());
  cart.cashChange = 5;
  cart.salePayments.push({ type: "SaleGenericPayment", paymentValue: 10 });
  sale.updateCartTotalValue();
  expect(cart.cashChange).toBe(5);
  cart.salePayments.length = 0;
  sale.updateCartTotalValue();
  expect(cart.cashChange).toBe(0);
});
