import type { App } from "../app";
import type { CartItem } from "../cart/CartItem";
import { messageOf } from "../foundation/failures";
import { MathUtils } from "../foundation/MathUtils";
import { SupervisorForm } from "../shell/SupervisorForm";
import { marked } from "../shell/text";
import type { Visit } from "../shell/Visit";
import type { DiscountAnswer, DiscountRequest, DiscountRule } from "./DiscountService";

interface DiscountData {
  rule: DiscountRule;
  type: { code: string; description: string };
  /** Undefined when the discount is for the whole sale. */
  item?: CartItem;
}

/** The screen on which the operator enters a discount. The back office or a supervisor has to allow it. */
export class IncludeDiscountsCtrl {
  readonly discountData: DiscountData;
  readonly data: DiscountRequest["data"] = { valueType: "VALUE", dataValue: 0, dataPercent: 0 };

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    params: { discountData: DiscountData },
  ) {
    this.discountData = params.discountData;
  }

  /** Switches between an amount and a percentage, and clears both fields. */
  selectType(valueType: DiscountRequest["data"]["valueType"]): void {
    Object.assign(this.data, { valueType, dataValue: 0, dataPercent: 0 });
  }

  async include(): Promise<void> {
    const { alertService } = this.app;
    const objection = this.objection();
    if (objection) return void alertService.error(objection);
    let answer = await this.visit.here(this.ask());
    if (answer?.refusal) {
      await this.visit.here(alertService.show("Erro!", answer.refusal, "Ok"));
      answer = await this.visit.here(this.askSupervisor());
    }
    if (answer?.granted !== undefined) await this.apply(answer.granted);
  }

  /**
   * The reason to refuse the discount that the device can find itself. Only the back office can check amounts for the
   * whole sale.
   */
  private objection(): string | undefined {
    const { rule, item } = this.discountData;
    const { dataValue, dataPercent } = this.data;
    const { min = 0, max, type } = rule.discount ?? {};
    const typed = dataPercent || (item?.totalValue && dataValue);
    if (!typed) return undefined;
    // If the limit is a percentage and the operator types an amount, the limit is converted to reais.
    const whole = dataValue && type === "PERCENT" && item ? item.totalValue / 100 : 1;
    const most = (max ?? Number.POSITIVE_INFINITY) * whole;
    if (typed > MathUtils.round(most)) return "Valor do desconto supera o permitido!";
    return typed < MathUtils.round(min * whole) ? "Valor do desconto abaixo do permitido!" : undefined;
  }

  /** Asks the back office. Returns undefined, after telling the operator, when there is no answer. */
  private async ask(username?: string, password?: string): Promise<DiscountAnswer | undefined> {
    const { alertService, busy, discountService } = this.app;
    const { rule, type, item } = this.discountData;
    const request = { rule, type: type.code, data: this.data, item };
    try {
      return await busy.during("Aguarde ...", discountService.authorize(request, username, password));
    } catch (failure) {
      const message = messageOf(failure, "Não foi possível consultar a autorização do desconto.");
      void alertService.show("Error", marked(message), "OK");
      return undefined;
    }
  }

  /** Asks a supervisor, who may try several times. Returns undefined when he cancels. */
  private askSupervisor(): Promise<DiscountAnswer | undefined> {
    const form = new SupervisorForm(this.app);
    return form.open(async (username, password) => {
      Object.assign(form, { username: "", password: "" });
      const answer = await this.ask(username, password);
      if (!answer?.refusal) return answer;
      void this.app.alertService.show("Erro!", answer.refusal, "Ok");
      return undefined;
    });
  }

  private async apply(value: number): Promise<void> {
    const { automaticDiscounts, cartService, logService, utilService } = this.app;
    const { rule, item } = this.discountData;
    const discount = {
      ...(item ? { source: "MANUAL_RULE", factor: item.quantitySold } : { source: "RULE" }),
      type: "VALUE",
      value,
      externalId: rule.code,
    };
    logService.info(item ? "Desconto a ser aplicado: " : "Aplicando desconto ao carrinho: ", discount);
    try {
      if (item) void automaticDiscounts.change(() => item.replaceDiscount(discount));
      else cartService.replaceDiscount(discount);
    } catch (refusal) {
      // The operator has already read why.
      return logService.error("Desconto recusado", refusal);
    }
    await utilService.navigateWithoutHistory(item ? "calderine.cart" : "calderine.purchasesummary");
  }
}
