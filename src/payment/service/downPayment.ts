import { cloneDeep } from "../../foundation/values";
import type { CurrentPayment } from "../CurrentPayment";
import type { DownPaymentPlan, PaymentPlanEvent } from "../PaymentPlan";
import type { PaymentService } from "../PaymentService";

// A plan may ask for a part of the money first, by another method. As long as this part is due, the payment with the
// plan is the last one in the list.

export function isPendingDownPayment(this: PaymentService): boolean {
  return amountOf(this) > 0;
}

export function amountOf({ payments }: PaymentService): number {
  return lastOf(payments)?.plan?.downPaymentValue || 0;
}

/** The plans that can pay it, by method. The methods are in the order in which the plans name them. */
export function plansByMethod({ payments }: PaymentService): Map<string, DownPaymentPlan[]> {
  const byMethod = new Map<string, DownPaymentPlan[]>();
  for (const plan of lastOf(payments)?.plan?.downPaymentPlans ?? [])
    for (const method of plan.paymentMethods ?? [])
      byMethod.set(method, [...(byMethod.get(method) ?? []), plan]);
  return byMethod;
}

/** The event of the plan that asked for it, with the plans for the current payment. Undefined without an event. */
export function downPaymentEvent(
  service: PaymentService,
  { paymentMethod, paymentValue }: CurrentPayment,
): PaymentPlanEvent | undefined {
  const event = lastOf(service.payments)?.event;
  const paymentPlans = plansByMethod(service).get(paymentMethod) ?? [];
  return event && cloneDeep({ ...event, paymentPlans, maxValue: paymentValue });
}

function lastOf(payments: CurrentPayment[]): CurrentPayment | undefined {
  return payments[payments.length - 1];
}
