import type { App } from "../app";
import type { CartDiscount } from "../cart/CartDiscount";
import type { CartItem } from "../cart/CartItem";
import { takenOffSale } from "../cart/service/totals";
import { MathUtils } from "../foundation/MathUtils";
import { amountIn } from "../foundation/values";
import { oneAtATime } from "../shell/oneAtATime";
import { HIDDEN_DISCOUNTS_EXHIBITION } from "../shell/permissions";
import { SupervisorForm } from "../shell/SupervisorForm";
import type { ScreenName } from "../shell/states";
import type { CurrentUser } from "../shell/UserService";
import type { Visit } from "../shell/Visit";
import type { DiscountRule, DiscountRuleSearchResult, DiscountRuleType } from "./DiscountService";
import { offeredRules } from "./offeredRules";

interface Params {
  /** Undefined when the discount is for the whole sale. */
  item?: CartItem;
  /** Whether the limit of the chosen rule is given as the discount. Otherwise the operator enters the amount. */
  automatic?: boolean;
  /** The rules are in the first type of a search result, or in the type that was chosen. */
  discountResult?: DiscountRuleSearchResult;
  discountType?: DiscountRuleType;
  prevState?: ScreenName;
}

/** Shows the discounts by rule for a product or the whole sale, from which the operator chooses. */
export class ProductDiscountsCtrl {
  discounts: DiscountRule[] = [];
  /** Discounts that are shown only with a permission. */
  discountsHidden: DiscountRule[] = [];
  enableHiddenDiscounts = false;
  readonly discountType: DiscountRuleType | undefined;
  /** The person who has allowed to show the hidden discounts. */
  private authorizer: CurrentUser | undefined;
  private readonly alone = oneAtATime();

  constructor(
    readonly app: App,
    private readonly visit: Visit,
    private readonly params: Params,
  ) {
    const { discountResult, discountType } = params;
    this.discountType = discountResult?.discountRuleTypes?.[0] ?? discountType;
    const { role } = app.userService.currentUser;
    if (role) this.listRules(role.code);
    else {
      app.alertService.error("Usuário não possui perfil!");
      void this.goOn();
    }
  }

  private listRules(role: string | undefined): void {
    const { automatic, discountResult, item } = this.params;
    const rules = this.discountType?.discountRules ?? [];
    // If the operator enters an amount, the back office checks it, and knows who may give it.
    if (automatic) Object.assign(this, offeredRules(rules, role, item?.unitValue ?? this.price));
    else this.discounts = rules;

    const { discount_rule_automatic_application } = this.app.configService.config.business;
    const isOnlyType = !discountResult || discountResult.discountRuleTypes?.length === 1;
    const [rule] = this.discounts;
    const isOnlyRule = rule && !rule.hidden && rules.length === 1 && isOnlyType;
    if (discount_rule_automatic_application === true && isOnlyRule) void this.select(rule);
  }

  get isAutomatic(): boolean {
    return this.params.automatic === true;
  }

  /** The price without a discount by rule, in reais: of one unit, after a lowered price, or of the whole sale. */
  get price(): number {
    const { item } = this.params;
    if (!item) return this.app.cartService.cart.totalValue;
    return MathUtils.subtract(item.unitValue, item.takenOffUnit("PRICE_CHANGE"));
  }

  priceAfter({ discount: { max: value = 0, type } = {} }: DiscountRule): number {
    const { item } = this.params;
    const discount = { value, type };
    const taken = item ? item.amountOf(discount) : takenOffSale(this.app.cartService.cart, discount);
    return MathUtils.subtract(this.price, taken);
  }

  /** Shows the hidden discounts after a permission, or hides them again. */
  async toggleHiddenDiscounts(): Promise<void> {
    const { userService } = this.app;
    if (!this.enableHiddenDiscounts) {
      this.authorizer = userService.checkPermission(HIDDEN_DISCOUNTS_EXHIBITION)
        ? userService.currentUser
        : await this.visit.here(this.askSupervisor());
      if (!this.authorizer) return;
    }
    this.enableHiddenDiscounts = !this.enableHiddenDiscounts;
  }

  async select(rule: DiscountRule): Promise<void> {
    const { item } = this.params;
    const { code, description } = this.discountType ?? {};
    if (!this.isAutomatic) {
      const discountData = { rule, type: { code, description }, item };
      return this.app.utilService.navigateWithoutHistory("calderine.includediscounts", { discountData });
    }
    await this.alone(async () => {
      if (this.apply(rule)) await this.goOn();
    });
  }

  /** Opens the next screen. */
  async goOn(): Promise<void> {
    const { item, prevState } = this.params;
    let next: ScreenName = item ? "calderine.cart" : "calderine.purchasesummary";
    if (item && this.isAutomatic)
      next = prevState === "calderine.barcode" ? prevState : "calderine.productsearch";
    await this.app.utilService.navigateWithoutHistory(next);
  }

  /** Gives the discount. Returns false when it is refused. */
  private apply(rule: DiscountRule): boolean {
    const { alertService, cartService, logService } = this.app;
    const { item } = this.params;
    const { max, type } = rule.discount ?? {};
    const value = amountIn(max);
    if (!rule.code || !value || !type) return false;
    const discount: CartDiscount = { source: "RULE", value, type, externalId: rule.code };
    if (item && this.priceAfter(rule) < 0) {
      alertService.info(
        "Desconto não poderá ser aplicado, pois o valor do desconto deixa produto com valor negativo!",
      );
      return false;
    }
    const authorizer = rule.hidden ? this.authorizer?.id : undefined;
    const give = (line: CartItem) => {
      line.replaceDiscount({ ...discount, factor: line.quantitySold });
      if (authorizer) line.authorizers = { ...line.authorizers, [HIDDEN_DISCOUNTS_EXHIBITION]: authorizer };
    };
    try {
      if (item) cartService.changeLastUnit(item, give);
      else cartService.replaceDiscount(discount);
    } catch (refusal) {
      logService.error("Desconto por regra recusado", refusal);
      return false;
    }
    return true;
  }

  /** Asks a supervisor to show the hidden discounts. Returns undefined when he cancels. */
  private askSupervisor(): Promise<CurrentUser | undefined> {
    const { alertService, userService } = this.app;
    const form = new SupervisorForm(this.app);
    return form.open(async (username, password) => {
      form.password = "";
      const permissions = [HIDDEN_DISCOUNTS_EXHIBITION];
      const { authorized, user } = await userService.checkAuthorization(username, password, permissions);
      if (authorized === true) return { ...user, username };
      void alertService.warn("Autorização negada!");
      return undefined;
    });
  }
}
