import type { BackOffice } from "../BackOffice";
import { type Routes, refusal } from "../calls";

/** Discounts that the operator or the customer asks for. */
export function discounts(routes: Routes, office: BackOffice): void {
  routes.post("/v1/discountcoupon/search/", (call) => {
    const coupon = office.data.coupons.find((each) => each.couponCode === call.var.body.couponCode);
    return call.json({ result: coupon ? [coupon] : [] });
  });

  routes.post("/v1/discount/rules/search", (call) => {
    const { productCode } = call.var.body;
    const rules = office.data.discountRules.filter((rule) => rule.productCode === productCode);
    if (!rules.length) return refusal(call, 404, "Nenhuma regra de desconto para o produto.");
    return call.json({ discountRuleTypes: [{ code: "1", description: "Negociação", discountRules: rules }] });
  });
  routes.post("/v1/discount/rules/search/coupon", (call) => call.json({ discountRuleTypes: [] }));
}
