import type { App } from "../../app";
import type { PaymentPlan } from "../PaymentPlan";

/** The instalments that the operator checks with the customer before a plan is chosen. */
export class InstalmentReview {
  withInsurance = true;

  constructor(
    private readonly plain: PaymentPlan,
    readonly insured: PaymentPlan | undefined,
  ) {}

  get plan(): PaymentPlan {
    return (this.withInsurance && this.insured) || this.plain;
  }
}

/**
 * Shows the instalments. Returns the plan with or without insurance, as the customer wants it; undefined when he wants
 * another plan.
 */
export async function showPlanPopup(app: App, plan: PaymentPlan): Promise<PaymentPlan | undefined> {
  const review = new InstalmentReview(plan, await simulatePaymentPlanInsurance(app, plan));
  return app.popups.show<PaymentPlan>({
    title: "Parcelas",
    subtitle: "Conferência de parcelas",
    view: "views/payment/instalmentreview",
    ctrl: review,
    buttons: [
      { text: "Voltar", cancel: true },
      { text: "Continuar", main: true, onTap: () => ({ answer: review.plan }) },
    ],
  });
}

/** The plan with an insurance, if the store sells one with its own credit. Undefined when that fails. */
async function simulatePaymentPlanInsurance(app: App, plan: PaymentPlan): Promise<PaymentPlan | undefined> {
  const { busy, cartService, configService, insuranceService, logService, paymentService, platform } = app;
  if (paymentService.currentPayment?.paymentMethod !== "INSTALLMENT_PLAN") return undefined;
  const { companyNumber, storeNumber, terminalNumber: terminal } = configService.config;
  const { customer, fiscalItems, nsu } = cartService.cart;
  const { paymentCodeEvent: _, ...paymentPlan } = plan;
  const simulation = insuranceService.simulatePaymentPlan({
    transactionKey: { companyNumber, storeNumber, terminal, nsu, date: platform.clock.now() },
    customer,
    operatorCode: app.userService.operatorCode(),
    fiscalItems,
    paymentPlan,
  });
  try {
    return await busy.during("Simulando seguro...", simulation);
  } catch (failure) {
    logService.error("Seguro não simulado", failure);
    return undefined;
  }
}
