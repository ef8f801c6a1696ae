import type { App } from "../app";
import type { CartItem } from "../cart/CartItem";
import type { Visit } from "../shell/Visit";
import type { DiscountRuleSearchResult, DiscountRuleType } from "./DiscountService";

interface Params {
  /** Undefined when the discount is for the whole sale. */
  item?: CartItem;
  /** Whether the limit of a rule is given as the discount, without asking for an amount. */
  automatic?: boolean;
  result?: DiscountRuleSearchResult;
}

/** Lists the types of discount that the back office allows. If there is only one, its rules are shown at once. */
export class DiscountTypesCtrl {
  types: DiscountRuleType[] = [];

  constructor(
    private readonly app: App,
    _visit: Visit,
    private readonly params: Params,
  ) {
    void this.open();
  }

  /** Whether the discount is for a product. One for the whole sale leads on to the payment, even without a discount. */
  get isForLine(): boolean {
    return this.params.item !== undefined;
  }

  private async open(): Promise<void> {
    const { alertService, logService } = this.app;
    const { automatic, result } = this.params;
    const types = result?.discountRuleTypes;
    if (!types) return logService.error("Tipos de desconto não informados", result);
    const [type] = types;
    if (types.length > 1) this.types = types;
    else if (type?.discountRules?.length) await this.select(type);
    else if (type) await alertService.show("Erro!", "O produto não possui descontos disponíveis", "Ok");
    else if (!this.isForLine && automatic) await this.goOn();
  }

  async select(discountType: DiscountRuleType): Promise<void> {
    const { item, automatic } = this.params;
    const params = { item, automatic, discountType };
    await this.app.utilService.navigateWithoutHistory("calderine.productdiscounts", params);
  }

  /** Continues without a discount. */
  async goOn(): Promise<void> {
    const next = this.isForLine ? "calderine.cart" : "calderine.purchasesummary";
    await this.app.utilService.navigateWithoutHistory(next);
  }
}
