import type { App } from "../app";
import type { CartItem } from "../cart/CartItem";
import type { Visit } from "../shell/Visit";
import type { DiscountRule, DiscountRuleType } from "./DiscountService";

interface Params {
  item?: CartItem;
  /** The kind of discount that was chosen. */
  discountTypes?: DiscountRuleType;
}

/** The rules of one kind of discount. Of a single one its value is asked at once. */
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
