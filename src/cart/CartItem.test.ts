import { expect, test } from "vitest";
import { popupOf } from "../../sandbox/operator";
import { openSale, product } from "../../sandbox/sale";
import type { Business } from "../foundation/Business";
import type { CartDiscount } from "./CartDiscount";
import { CartItem, type LineSource } from "./CartItem";

function lineOf(fields: Partial<LineSource>, business?: Partial<Business>) {
  const { app } = openSale(business);
  const line = new CartItem(app, product(fields));
  line.processTotalValue();
  return { app, line };
}

const percent = (value: number, source: string): CartDiscount => ({ type: "PERCENT", value, source });

test.each<[name: string, fields: Partial<LineSource>, shown: number]>([
  ["no discount", { unitValue: 19.99, quantitySold: 3 }, 59.97],
  ["for each unit", { unitValue: 19.99, quantitySold: 3, discounts: [percent(10, "RULE")] }, 53.97],
  ["for the line", { unitValue: 19.99, quantitySold: 3, discounts: [percent(10, "CAMPAING")] }, 57.97],
  [
    "by weight",
    { unitValue: 9.99, quantitySold: 0.35, discounts: [{ value: 1, source: "PRICE_CHANGE" }] },
    3.15,
  ],
  ["unknown source", { unitValue: 5, quantitySold: 2, discounts: [{ value: 1, source: "NEW" }] }, 8],
])("a line's amount: %s", (_name, fields, shown) => {
  expect(lineOf(fields).line.totalExhib).toBe(shown);
});

test("an order's line keeps the total it came with, where the setting says so", () => {
  const fields = { orderNumber: "8", unitValue: 10, quantitySold: 2, totalValue: 17 };
  const { line } = lineOf(fields, { disable_order_redemption_calculation: true });
  line.quantitySold = 5;
  line.processTotalValue();
  expect([line.totalValue, line.totalExhib]).toEqual([17, 17]);
  expect(lineOf(fields).line.totalValue).toBe(20);
});

test("a discount that would reach the line's total is refused", () => {
  const { app, line } = lineOf({ unitValue: 5, quantitySold: 3 });
  line.addDiscount({ value: 4, source: "RULE" });
  expect(() => line.addDiscount({ value: 11, source: "CAMPAING" })).toThrow("Desconto inválido");
  expect(popupOf(app).request.message).toBe("Desconto inválido");
  expect(line.discounts).toHaveLength(1);
  line.addDiscount({ value: 10.99, source: "CAMPAING" });
  expect(line.discounts.map(({ sequenceId }) => sequenceId)).toEqual([0, 1]);
});

test("a percentage fits a product that costs less than its number", () => {
  const { line } = lineOf({ unitValue: 24.9 });
  expect(() => line.addDiscount(percent(100, "RULE"))).toThrow("Desconto inválido");
  line.replaceDiscount(percent(25, "RULE"));
  expect(line.totalExhib).toBe(18.67);
});

test("a discount takes the place of those from its source, or leaves all as it was", () => {
  const { app, sale, cart } = openSale();
  sale.addItem(product({ quantitySold: 3, discounts: [{ value: 1, source: "PRICE_CHANGE" }] }));
  const [line] = cart.fiscalItems;
  for (const value of [2, 6]) line.replaceDiscount({ value, source: "RULE" });
  const discounts = [{ value: 1 }, { value: 6 }];
  expect([line, cart]).toMatchObject([{ totalExhib: 9, discounts }, { totalValue: 9 }]);

  // The first discount is below the price, but with the two others it would bring the line below zero.
  for (const value of [6, 30, -1, Number.NaN])
    expect(() => line.replaceDiscount({ value, source: "MANUAL_RULE" })).toThrow("Desconto inválido");
  expect(popupOf(app).request.message).toBe("Desconto inválido");
  expect([line, cart]).toMatchObject([{ totalExhib: 9, discounts }, { totalValue: 9 }]);
});

test("a line below zero loses its discounts, and the operator is told", () => {
  const { app, line } = lineOf({ discounts: [{ value: 11, source: "EXTERNAL_TOTAL_VALUE" }] });
  expect(line.isTotalValid()).toBe(false);
  expect([line.totalExhib, line.isTotalValid()]).toEqual([10, true]);
  expect(popupOf(app).request.message).toContain("O produto: Camiseta não pode ter");
});

test("packages are shown and typed as packages", () => {
  const { line } = lineOf({ productType: "MINIMUM_SALE_UNIT", minimumSaleUnit: 0.5, quantitySold: 1.5 });
  expect(line.displayQuantity).toBe(3);
  line.displayQuantity = 2;
  expect(line.quantitySold).toBe(1);
  const single = lineOf({}).line;
  single.displayQuantity = 2.5;
  expect(single.quantitySold).toBe(3);
  // An order may not tell how large its packages are.
  expect(lineOf({ productType: "MINIMUM_SALE_UNIT", quantitySold: 4 }).line.displayQuantity).toBe(4);
});

test("a line shares nothing with its product, and travels as plain data", () => {
  const source = product({ restrictions: [{ type: "DOF" }] });
  const line = new CartItem(openSale().app, source);
  source.restrictions?.pop();
  expect(JSON.parse(JSON.stringify(line))).toEqual({
    ...product(),
    restrictions: [{ type: "DOF" }],
    discounts: [],
  });
});
