import type { BackOffice } from "../BackOffice";
import type { Routes } from "../calls";
import { campaignsFor, reckon } from "../promotions";

/** What a sale costs less by promotions, and by what the customer brings. */
export function discounts(routes: Routes, office: BackOffice): void {
  routes.post("/v1/promotion/", (call) => call.json(reckon(call.var.body)));
  routes.post("/v1/campaign", (call) => {
    // An engine has given all of them already.
    const hasEngine = office.data.settings["calderine.business.promotion-engine-enabled"] === true;
    return call.json({ promotions: hasEngine ? [] : campaignsFor(call.var.body.fiscalItems) });
  });

  routes.post("/v1/discountcoupon/search/", (call) => {
    const { couponCode } = call.var.body;
    const coupon = office.data.coupons.find((each) => each.couponCode === couponCode);
    // This one the promotion engine takes into account.
    return call.json({
      result: coupon ? [coupon] : [],
      coupons: couponCode === "3030" ? [{ barcode: "3030" }] : [],
    });
  });
}
