import { expect, test } from "vitest";
import { openSale, product, receive } from "../../../sandbox/sale";
import type { App } from "../../app";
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

test.each<[where: string, paySeven: (app: App) => void]>([
  ["here", (app) => receive(app, 7)],
  [
    "before, for its order",
    ({ cartService }) => {
      cartService.preConfirmedPayments = [{ type: "SaleTEFPayment", paymentValue: 9, _chargeValue: 2 }];
    },
  ],
  [
    "through its order's link",
    ({ cartService }) => {
      const link = { paymentMethod: "PAYMENT_LINK", paymentValue: 9, chargeValue: 2 };
      cartService.predefinedPaymentMethodsDetails = [link];
    },
  ],
])(
  "a discount replaces those from its source, but takes off nothing that was paid %s",
  (_where, paySeven) => {
    const { app, sale, cart } = openSale({ apply_charges_on_payment_value: true });
    sale.addItem(product());
    for (const value of [5, 2]) sale.replaceDiscount({ source: "RULE", value });
    paySeven(app);
    for (const value of [4, -1, Number.NaN])
      expect(() => sale.replaceDiscount({ source: "RULE", value })).toThrow("Desconto inválido");
    expect(cart).toMatchObject({ totalValue: 8, totalDiscount: 2, discounts: [{ value: 2 }] });
    sale.replaceDiscount({ source: "RULE", value: 3 });
    expect(cart.totalValue).toBe(7);
  },
);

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
