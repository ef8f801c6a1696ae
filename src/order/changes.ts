import { isAlive } from "../cart/service/orderPayments";
import { amountIn } from "../foundation/values";
import type { Order } from "./Order";

/** Fails for an order that another till has paid or changed since it was found, or its customer by a link. */
export function checkUnchanged(now: Order, found: Order, onlyPayments = false): void {
  if (!isUnchanged(now, found, onlyPayments))
    throw new Error(
      `O pedido ${found.orderNumber} foi pago ou alterado nesse meio-tempo. Consulte-o de novo em uma nova venda.`,
    );
}

/** What it was found without is no matter; of orders that were merged only the payments are. */
export function isUnchanged(now: Order, found: Order, onlyPayments = false): boolean {
  const known = paymentsOf(found);
  if (!paymentsOf(now).every((payment) => known.includes(payment))) return false;
  const { status = now.status, totalValue = now.totalValue } = found;
  return onlyPayments || (now.status === status && amountIn(now.totalValue) === amountIn(totalValue));
}

function paymentsOf({ orderPayments }: Order): string[] {
  return (orderPayments ?? [])
    .filter(isAlive)
    .map(({ paymentAuthorizationNSU, paymentCodeMethod, paymentState, paymentValue }) =>
      [paymentCodeMethod, paymentState, amountIn(paymentValue), paymentAuthorizationNSU].join(),
    );
}
