import { expect, test } from "vitest";
import { openSale, product } from "../../../sandbox/sale";

test("a coupon takes the place of an earlier one with its barcode", () => {
  const { sale, cart } = openSale();
  for (const coupon of [{ barcode: "1", value: 5 }, { barcode: "2" }, { barcode: "1", value: 9 }, {}])
    sale.addCoupon(coupon);
  expect(cart.coupons).toEqual([{ barcode: "2" }, { barcode: "1", value: 9 }]);
  sale.removeCoupon("2");
  expect(sale.countCoupons()).toBe(1);
});

test("a freight quote covers what is delivered elsewhere, at its price less the discounts as they stand", () => {
  const { sale } = openSale();
  const discounts = [{ source: "RULE", type: "PERCENT", value: 10.1 }];
  sale.addItem(product({ unitValue: 49.9, weight: 0.3, showrooming: true, discounts }));
  sale.addItem(product({ productCode: "1002" }));
  expect(sale.getShowroomingItems()).toEqual([{ sku: "1001", quantity: 1, price: 39.8, weight: 0.3 }]);
});
