import type { App } from "../app";
import type { CartItem } from "../cart/CartItem";
import type { Visit } from "../shell/Visit";
import type { DiscountRule, DiscountRuleType } from "./DiscountService";

interface Params {
  item?: CartItem;
  /** The type of discount that was chosen. */
  discountTypes?: DiscountRuleType;
}

/** Lists the rules of one type of discount. If there is only one, it is chosen at once. */
export class DiscountRulesCtrl {
  readonly rules: DiscountRule[];

  constructor(
    private readonly app: App,
    _visit: Visit,
    readonly params: Params,
  ) {
    this.rules = params.discountTypes?.discountRules ?? [];
    const [rule] = this.rules;
    if (rule && this.rules.length === 1) void this.select(rule);
  }

  async select(rule: DiscountRule): Promise<void> {
    const { item, discountTypes: type } = this.params;
    const { utilService } = this.app;
    if (!item) return utilService.navigateWithoutHistory("calderine.purchasesummary");
    await utilService.navigateWithoutHistory("calderine.includediscounts", {
      discountData: { rule, type, item },
    });
  }
}
