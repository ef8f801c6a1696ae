import type { App } from "../../app";
import { MathUtils } from "../../foundation/MathUtils";
import { amountIn } from "../../foundation/values";
import type { CurrentPayment } from "../CurrentPayment";
import { type PaymentPlanEvent, planIn } from "../PaymentPlan";
import type { PaymentService } from "../PaymentService";
import { includedCharges } from "../planFields";
import { downPaymentEvent } from "./downPayment";

interface PaymentPlanAnswer {
  paymentPlanEvents?: PaymentPlanEvent[] | undefined;
}

/**
 * Searches the events and plans for the current payment. When the first provider fails or has none, asks the method's
 * second one.
 */
export async function search(this: PaymentService): Promise<PaymentPlanAnswer> {
  const { app, currentPayment: payment } = this;
  if (!payment) throw new Error("Nenhum pagamento foi iniciado. Escolha a forma de pagamento novamente.");
  if (this.isPendingDownPayment()) {
    const event = downPaymentEvent(this, payment);
    return { paymentPlanEvents: event ? [event] : [] };
  }

  const { paymentMethod: method, provider } = payment;
  const { providers, fb_providers } = app.configService.config.payment_plan.search;
  const first = provider ? { id: provider } : (providers?.[method] ?? { id: "HALVIX" });
  const second = fb_providers?.[method];
  const request = planRequest(app, payment);
  if (!second) return ask(app, request, first);
  try {
    const answer = await ask(app, request, first);
    if (answer.paymentPlanEvents?.length) return answer;
    app.logService.warn(`Não foram retornados planos do tipo ${method}, provider ${first.id}`);
  } catch {
    // `ask` has already logged it.
  }
  return ask(app, request, second);
}

async function ask(
  { fields, httpService, logService }: App,
  request: ReturnType<typeof planRequest>,
  { id, timeout: ownLimit }: { id: string; timeout?: string },
): Promise<PaymentPlanAnswer> {
  const { paymentMethod } = request;
  const timeout = Number(ownLimit) || fields.defaultRequestTimeoutInMillis;
  logService.info(
    `Consultando planos de tipo ${paymentMethod} utilizando provider ${id}, timeout ${timeout}`,
  );
  try {
    const body = { ...request, provider: id };
    const options = { provider: id, timeout, needs: [] };
    const answer = await httpService.post<PaymentPlanAnswer | null>("/v1/paymentplan/search", body, options);
    return { paymentPlanEvents: answer?.paymentPlanEvents?.map(eventIn) };
  } catch (failure) {
    logService.error(`Falha ao consultar planos do tipo ${paymentMethod}, provider ${id}`);
    throw failure;
  }
}

function eventIn(answer: PaymentPlanEvent): PaymentPlanEvent {
  const { maxValue, paymentPlans } = answer;
  return { ...answer, maxValue: amountIn(maxValue), paymentPlans: (paymentPlans ?? []).map(planIn) };
}

function planRequest(app: App, payment: CurrentPayment) {
  const { customer, nonFiscalItems, salePayments } = app.cartService.cart;
  return {
    paymentValue: payment.paymentValue,
    totalValue: payment.totalValue,
    paymentMethod: payment.paymentMethod,
    cardBin: payment.cardBin,
    cardNumber: payment.cardNumber,
    saleDate: payment.saleDate,
    authorizerCode: payment.authorizerCode,
    userCode: payment.userCode,
    companyNumber: payment.companyNumber,
    storeNumber: payment.storeNumber,
    paymentProtectionInsurance: payment.paymentProtectionInsurance,
    paymentOperationType: payment.paymentOperationType,
    fiscalItems: payment.fiscalItems,
    privateLabel: payment.privateLabel,
    payments: salePayments.map((record) => ({
      paymentSequence: record.paymentSequence,
      paymentCodeMethod: record.paymentCodeMethod,
      paymentCodePlan: record.paymentCodePlan,
      paymentCodeEvent: record.paymentCodeEvent,
      paymentValue: MathUtils.subtract(record.paymentValue, includedCharges(app, record.chargeValue)),
    })),
    includeDownPaymentPlans: true,
    nonFiscalItems: nonFiscalItems.map(({ value, nonFiscalOperationType }) => ({
      value,
      nonFiscalOperationType,
    })),
    ...(customer && {
      dueDate: customer.dueDate,
      closeBillingDay: customer.closeBillingDay,
      cardNumber: customer.cardNumber,
    }),
  };
}
