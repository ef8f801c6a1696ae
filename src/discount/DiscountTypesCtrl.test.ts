import { expect, test } from "vitest";
import { popupOf } from "../../sandbox/operator";
import { product, signedIn } from "../../sandbox/sale";
import type { ScreenName } from "../shell/states";
import type { DiscountRuleType } from "./DiscountService";
import type { DiscountTypesCtrl } from "./DiscountTypesCtrl";

const type: DiscountRuleType = {
  code: "1",
  description: "Negociação",
  discountRules: [{ code: "7", description: "Peça de mostruário" }],
};
const empty = { ...type, discountRules: [] };

test.each<[types: DiscountRuleType[] | undefined, ofSale: boolean, screen: ScreenName, listed: number]>([
  [[type, type], false, "calderine.discountstypes", 2],
  [[type], false, "calderine.productdiscounts", 0],
  [[empty], false, "calderine.discountstypes", 0],
  [[], true, "calderine.purchasesummary", 0],
  [undefined, true, "calderine.discountstypes", 0],
])("types %o lead to their screen (whole sale: %s)", async (discountRuleTypes, ofSale, screen, listed) => {
  const { app } = await signedIn();
  app.cartService.addItem(product());
  const [item] = app.cartService.cart.fiscalItems;
  const params = ofSale ? { automatic: true } : { item };
  await app.screens.go("calderine.discountstypes", { ...params, result: { discountRuleTypes } });
  const ctrl = app.screens.current?.ctrl as DiscountTypesCtrl;
  await expect.poll(() => app.screens.current?.state.name).toBe(screen);
  if (screen === "calderine.discountstypes") expect(ctrl.types).toHaveLength(listed);
  if (discountRuleTypes?.[0] === empty)
    expect(popupOf(app).request.message).toBe("O produto não possui descontos disponíveis");
});
