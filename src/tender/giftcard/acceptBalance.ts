import type { App } from "../../app";
import { MathUtils } from "../../foundation/MathUtils";
import { formatMoney } from "../../foundation/money";
import type { CurrentPayment } from "../../payment/CurrentPayment";
import type { Visit } from "../../shell/Visit";

/**
 * Asks the operator whether to go on when the card's balance differs from the payment. `lower` is the question for a
 * smaller balance: then the payment becomes as small as the balance.
 */
export async function acceptBalance(
  { alertService }: App,
  visit: Visit,
  payment: CurrentPayment,
  balance: number,
  lower: string,
): Promise<boolean> {
  const { paymentValue } = payment;
  if (balance === paymentValue) return true;
  const rest = MathUtils.subtract(balance, paymentValue);
  const higher = `Você utilizará ${formatMoney(paymentValue)}, restando ${formatMoney(rest)} no saldo do cartão presente. Deseja prosseguir?`;
  if (!(await visit.here(alertService.confirm(rest > 0 ? higher : lower)))) return false;
  payment.paymentValue = Math.min(balance, paymentValue);
  return true;
}
