import { expect, test } from "vitest";
import { openCart } from "../../../sandbox/cart";
import { popupOf } from "../../../sandbox/operator";

test("the sale's discounts are told one below the other", async () => {
  const { app, cart, ctrl } = await openCart({});
  cart.discounts.push(
    { source: "CAMPAING", value: 5 },
    { source: "CAMPAING", type: "PERCENT", value: 10 },
    { source: "EMPLOYEE", value: 2.5 },
    { source: "COUPON", type: "PERCENT", value: 10 },
  );
  ctrl.showDiscountDetails();
  expect(popupOf(app).request.message).toBe("Campanha: R$ 5\nCampanha: 10%\nFuncionário: R$ 2,5\n10%");
});
