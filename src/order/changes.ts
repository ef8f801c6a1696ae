import { isAlive } from "../cart/service/orderPayments";
import { amountIn } from "../foundation/values";
import type { Order } from "./Order";

/** Throws when the order was paid or changed since it was found, by another terminal or by the customer's link. */
export function checkUnchanged(now: Order, found: Order, onlyPayments = false): void {
  if (!isUnchanged(now, found, onlyPayments))
    throw new Error(
      `O pedido ${found.orderNumber} foi pago ou alterado nesse meio-tempo. Consulte-o de novo em uma nova venda.`,
    );
}

/**
 * Whether the order is still as it was found. Data that it lacked then doesn't count. With `onlyPayments`, for merged
 * orders, only the payments are compared, and whether the order waits for a link: another till may have merged it, too.
 */
export function isUnchanged(now: Order, found: Order, onlyPayments = false): boolean {
  const known = paymentsOf(found);
  if (!paymentsOf(now).every((payment) => known.includes(payment))) return false;
  const { status = now.status, totalValue = now.totalValue } = found;
  if (onlyPayments) return now.status !== "PAYMENT" || status === "PAYMENT";
  return now.status === status && amountIn(now.totalValue) === amountIn(totalValue);
}

function paymentsOf({ orderPayments }: Order): string[] {
  return (orderPayments ?? [])
    .filter(isAlive)
    .map(({ paymentAuthorizationNSU, paymentCodeMethod, paymentState, paymentValue }) =>
      [paymentCodeMethod, paymentState, amountIn(paymentValue), paymentAuthorizationNSU].join(),
    );
}
