import type { App } from "../app";
import type { CartItem } from "../cart/CartItem";
import type { Visit } from "../shell/Visit";
import type { DiscountRuleSearchResult, DiscountRuleType } from "./DiscountService";

interface Params {
  /** Without a product the discount is for the whole sale. */
  item?: CartItem;
  cart?: boolean;
  /** The rule's limit is the discount. */
  automatic?: boolean;
  result?: DiscountRuleSearchResult;
}

/** The kinds of discount that the back office allows. Of a single one the operator sees the rules at once. */
export class DiscountTypesCtrl {
  types: DiscountRuleType[] = [];

  constructor(
    private readonly app: App,
    _visit: Visit,
    private readonly params: Params,
  ) {
    void this.open();
  }

  /** Not for the whole sale, which is paid next. */
  get isForLine(): boolean {
    return this.params.item !== undefined;
  }

  private async open(): Promise<void> {
    const { alertService, logService } = this.app;
    const { automatic, cart, result } = this.params;
    const types = result?.discountRuleTypes;
    if (!types) return logService.error("Tipos de desconto não informados", result);
    const [type] = types;
    if (types.length > 1) this.types = types;
    else if (type?.discountRules?.length) await this.select(type);
    else if (type) await alertService.show("Erro!", "O produto não possui descontos disponíveis", "Ok");
    else if (cart && automatic) await this.goOn();
  }

  async select(discountType: DiscountRuleType): Promise<void> {
    const { item, automatic, cart } = this.params;
    const params = { item, automatic, cart, discountType };
    await this.app.utilService.navigateWithoutHistory("calderine.productdiscounts", params);
  }

  /** On with the sale as it is. */
  async goOn(): Promise<void> {
    const next = this.params.cart ? "calderine.purchasesummary" : "calderine.cart";
    await this.app.utilService.navigateWithoutHistory(next);
  }
}
