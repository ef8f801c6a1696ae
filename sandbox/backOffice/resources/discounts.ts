import type { BackOffice } from "../BackOffice";
import { type Routes, refusal } from "../calls";
import { campaignsFor, reckon } from "../promotions";

/** What a sale costs less: by promotions, and by what the operator or the customer asks for. */
export function discounts(routes: Routes, office: BackOffice): void {
  routes.post("/v1/promotion/", (call) => call.json(reckon(call.var.body)));
  routes.post("/v1/campaign", (call) => call.json({ promotions: campaignsFor(call.var.body.fiscalItems) }));

  routes.post("/v1/discountcoupon/search/", (call) => {
    const { couponCode } = call.var.body;
    const coupon = office.data.coupons.find((each) => each.couponCode === couponCode);
    // This one the promotion engine takes into account.
    return call.json({
      result: coupon ? [coupon] : [],
      coupons: couponCode === "3030" ? [{ barcode: "3030" }] : [],
    });
  });

  routes.post("/v1/discount/rules/search", (call) => {
    const { productCode } = call.var.body;
    const rules = office.data.discountRules.filter((rule) => rule.productCode === productCode);
    if (!rules.length) return refusal(call, 404, "Nenhuma regra de desconto para o produto.");
    return call.json({ discountRuleTypes: [{ code: "1", description: "Negociação", discountRules: rules }] });
  });
  routes.post("/v1/discount/rules/search/coupon", (call) => call.json({ discountRuleTypes: [] }));
}
