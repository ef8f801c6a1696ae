import type { BackOffice } from "../BackOffice";
import type { Routes } from "../calls";
import { campaignsFor, reckon } from "../promotions";

/** Discounts by promotions, and by the customer's coupons. */
export function discounts(routes: Routes, office: BackOffice): void {
  routes.post("/v1/promotion/", (call) => call.json(reckon(call.var.body)));
  routes.post("/v1/campaign", (call) => {
    // The promotion engine has given all discounts already.
    const hasEngine = office.data.settings["calderine.business.promotion-engine-enabled"] === true;
    return call.json({ promotions: hasEngine ? [] : campaignsFor(call.var.body.fiscalItems) });
  });

  routes.post("/v1/discountcoupon/search/", (call) => {
    const { couponCode } = call.var.body;
    const coupon = office.data.coupons.find((each) => each.couponCode === couponCode);
    // Coupon 3030 is one for the promotion engine.
    return call.json({
      result: coupon ? [coupon] : [],
      coupons: couponCode === "3030" ? [{ barcode: "3030" }] : [],
    });
  });
}
