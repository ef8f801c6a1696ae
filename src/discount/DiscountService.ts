import type { App } from "../app";
import type { CartDiscount } from "../cart/CartDiscount";
import type { CartItem } from "../cart/CartItem";
import type { SaleInfo } from "../catalog/SaleInfo";
import { amountIn } from "../foundation/values";

/** The limits of a discount by rule, in reais or percent. */
export interface DiscountLimit {
  min?: number;
  max?: number;
  type?: "VALUE" | "PERCENT";
}

export interface DiscountRule {
  code: string;
  description: string;
  /** Whether the operator needs a permission to see the rule. */
  hidden?: boolean;
  discount?: DiscountLimit;
  /** Other limits for operators of a role: reais, a percentage, or the higher of both. */
  roleBasedDiscounts?: { roleId: string | number; value?: DiscountLimit; percentage?: DiscountLimit }[];
  requiredExternalAuthorization?: boolean;
}

export interface DiscountRuleType {
  code: string;
  description: string;
  discountRules?: DiscountRule[];
}

export interface DiscountRuleSearchResult {
  discountRuleTypes?: DiscountRuleType[];
}

/** A discount that an operator wants to give. */
export interface DiscountRequest {
  rule: DiscountRule;
  /** The code of the rule's type. */
  type: string;
  data: { valueType: "VALUE" | "PERCENT"; dataValue: number; dataPercent: number };
  /** Undefined when the discount is for the whole sale. */
  item?: CartItem | undefined;
}

/** The back office's answer to a request for a discount. */
export interface DiscountAnswer {
  /** The granted discount, in reais. For a product, it is for each unit. */
  granted?: number;
  /** The reason for a refusal, as text for the operator. */
  refusal?: string;
}

const refusals: Record<string, string> = {
  UNAUTHORIZED: "O pedido não foi autorizado, por favor, verifique a alçada do usuário informado",
  INVALID_CREDENTIALS: "Usuário/Senha incorretos, por favor, verifique os dados informados",
  INVALID_DISCOUNT_RULE: "Regra de desconto inválida, contacte o administrador",
  INVALID_DISCOUNT_VALUE: "Valor do desconto inválido, verifique os dados informados",
};

/** Searches discounts that the back office allows by rule, and asks for them. */
export class DiscountService {
  constructor(private readonly app: App) {}

  /** Searches the rules for a product. A search by the operator also sends the customer; an automatic one doesn't. */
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
      customer: automatic ? undefined : (this.app.cartService.cart.customer ?? null),
    });
  }

  /** Searches the rules for the whole sale. */
  searchDiscountFiscalCoupon(automatic: boolean): Promise<DiscountRuleSearchResult | undefined> {
    return this.search("/coupon", { automatic, fiscalItems: this.prepareFiscalItems() });
  }

  /** Asks for a discount, in the operator's name or in that of a supervisor. */
  async authorize(
    { rule, type, data, item }: DiscountRequest,
    username?: string,
    password?: string,
  ): Promise<DiscountAnswer> {
    const { configService, httpService, userService } = this.app;
    const { companyNumber, storeNumber } = configService.config;
    const request = {
      companyNumber,
      storeNumber,
      discountRuleInfo: {
        discountRuleCode: rule.code,
        discountRuleType: type,
        discountValue: data.valueType === "PERCENT" ? data.dataPercent : data.dataValue,
        discountType: data.valueType,
        requiredExternalAuthorization: rule.requiredExternalAuthorization ?? false,
      },
      user: { username: userService.currentUser.username },
      authorizer: username ? { username, password } : null,
      ...(item ? { fiscalItem: prepareFiscalItem(item) } : { fiscalItems: this.prepareFiscalItems() }),
    };
    const answer = await httpService.post<{ authorizationInfo?: string; discountValue?: unknown } | null>(
      `/v1/discount/rules/authorization/${item ? "item" : "coupon"}`,
      request,
      { needs: [] },
    );
    const { authorizationInfo = "", discountValue } = answer ?? {};
    const granted = authorizationInfo === "AUTHORIZED" ? amountIn(discountValue) : undefined;
    if (granted !== undefined) return { granted };
    return { refusal: refusals[authorizationInfo] ?? "Ocorreu um erro ao processar o desconto" };
  }

  /** Whether one of these discounts excludes further discounts by rule. */
  ruleDiscounts(discounts: CartDiscount[]): boolean {
    return !this.app.fields.allowsDiscountRuleOverlap && discounts.some(({ source }) => source === "RULE");
  }

  /**
   * Searches the rules from which the operator can choose for a product that is being added. Returns undefined, after
   * telling the operator, when there are none or the search fails. Never fails.
   */
  async processAutomaticDiscount(product: SaleInfo): Promise<DiscountRuleSearchResult | undefined> {
    const { alertService, busy, configService, logService } = this.app;
    if (configService.config.business.enable_screen_discount !== true) return undefined;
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

  private prepareFiscalItems() {
    return this.app.cartService.cart.fiscalItems.map(prepareFiscalItem);
  }

  private search(kind: string, request: object): Promise<DiscountRuleSearchResult | undefined> {
    const { httpService, configService, cartService } = this.app;
    const { companyNumber, storeNumber } = configService.config;
    const employee = cartService.cart.customer?.employee ?? false;
    const rules = { companyNumber, storeNumber, employee, ...request };
    return httpService.post(`/v1/discount/rules/search${kind}`, rules, { needs: [], optional: true });
  }
}

/** A product of the sale, with the fields that the rules need. */
function prepareFiscalItem(item: CartItem) {
  const { productCode, marketingCode, quantitySold, unitValue, ownBrand, promotionalPrice, discounts } = item;
  return { productCode, marketingCode, quantitySold, unitValue, ownBrand, promotionalPrice, discounts };
}
