import type { PaymentPlan } from "../payment/PaymentPlan";

/**
 * The fields of a plan as texts. The store's own cards and covenants need these in place of the numbers in
 * `planFields`.
 */
export function planTexts({ firstInstalment, instalments = [] }: PaymentPlan, isInsured = false) {
  const inOrder = [...instalments].sort((a, b) => a.number - b.number);
  return {
    firstInstalmentValue: amountText(firstInstalment?.instalmentValue),
    installments: inOrder.map((instalment) => ({
      paymentSequence: instalment.number,
      installmentsNumber: instalments.length,
      instalmentDateExpiration: instalment.dueDate,
      installmentValue: amountText(instalment.instalmentValue),
      instalmentOriginalValue: amountText(instalment.instalmentOriginalValue),
      ...(isInsured && { insuranceValue: amountText(instalment.insuranceValue) }),
    })),
  };
}

/** The amount in reais, with two decimals. */
export function amountText(value = 0): string {
  return value.toFixed(2);
}
