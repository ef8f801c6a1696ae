import type { App } from "../app";
import type { CartDiscount } from "../cart/CartDiscount";
import type { SaleInfo } from "../catalog/SaleInfo";

export interface DiscountRuleSearchResult {
  discountRuleTypes?: { discountRules?: unknown[] }[];
}

/** Discounts that the back office allows by rule. */
export class DiscountService {
  constructor(private readonly app: App) {}

  /** The rules for a product. The `automatic` search runs by itself; the operator's own names the customer. */
  searchDiscountItem(
    { productCode, ownBrand, marketingCode, promotionalPrice, unitValue }: SaleInfo,
    automatic: boolean,
  ): Promise<DiscountRuleSearchResult | undefined> {
    return this.search("", {
      productCode,
      ownBrand,
      marketingCode,
      promotionalPrice,
      automatic,
      unitValue,
      customer: automatic ? undefined : this.app.cartService.cart.customer,
    });
  }

  /** The rules for the sale as a whole. */
  searchDiscountFiscalCoupon(automatic: boolean): Promise<DiscountRuleSearchResult | undefined> {
    const fiscalItems = this.app.cartService.cart.fiscalItems.map(
      ({ productCode, marketingCode, quantitySold, unitValue, ownBrand, promotionalPrice, discounts }) => ({
        productCode,
        marketingCode,
        quantitySold,
        unitValue,
        ownBrand,
        promotionalPrice,
        discounts,
      }),
    );
    return this.search("/coupon", { automatic, fiscalItems });
  }

  /** Whether one of these discounts keeps others by rule away. */
  ruleDiscounts(discounts: CartDiscount[]): boolean {
    return !this.app.fields.allowsDiscountRuleOverlap && discounts.some(({ source }) => source === "RULE");
  }

  /**
   * The rules from which the operator may choose for a product that enters the sale; nothing when there are none
   * or the search fails, as he then knows. Never fails.
   */
  async processAutomaticDiscount(product: SaleInfo): Promise<DiscountRuleSearchResult | undefined> {
    const { alertService, busy, configService, logService, screens } = this.app;
    if (configService.config.business.enable_screen_discount !== true) return undefined;
    if (!screens.isBuilt("calderine.productdiscounts")) return undefined;
    try {
      const result = await busy.during(
        "Verificando desconto para produto...",
        this.searchDiscountItem(product, true),
      );
      logService.info("Resultado do desconto: ", result);
      if (result?.discountRuleTypes?.[0]?.discountRules?.length) return result;
      await alertService.info("Não há regras de desconto disponíveis para o item.");
    } catch (failure) {
      await alertService.restError(failure, "Erro consultando desconto no servidor!");
    }
    return undefined;
  }

  private search(kind: string, request: object): Promise<DiscountRuleSearchResult | undefined> {
    const { httpService, configService, cartService } = this.app;
    const { companyNumber, storeNumber } = configService.config;
    const employee = cartService.cart.customer?.employee ?? false;
    const rules = { companyNumber, storeNumber, employee, ...request };
    return httpService.post(`/v1/discount/rules/search${kind}`, rules, { needs: [] });
  }
}
