import type { SaleCart } from "../cart/SaleCart";
import { isAlive } from "../cart/service/orderPayments";
import { amountIn } from "../foundation/values";
import type { Order } from "./Order";

/** The orders that the sale is made of. Of merged ones those that they were merged of. */
export function ordersIn({
  currentOrder,
  mergedOrders,
}: Pick<SaleCart, "currentOrder" | "mergedOrders">): Order[] {
  return mergedOrders?.length ? mergedOrders.flatMap(partsOf) : [currentOrder ?? []].flat();
}

/** What else the cart held has no number. */
function partsOf(order: Order): Order[] {
  if (order.mergedOrders?.length) return order.mergedOrders.flatMap(partsOf);
  return order.orderNumber ? [order] : [];
}

/** Fails for an order that another till has paid or changed since it was found, or its customer by a link. */
export function checkUnchanged(now: Order, found: Order, onlyPayments = false): void {
  if (!isUnchanged(now, found, onlyPayments))
    throw new Error(
      `O pedido ${found.orderNumber} foi pago ou alterado nesse meio-tempo. Consulte-o de novo em uma nova venda.`,
    );
}

/**
 * What it was found without is no matter. Of orders that were merged only their payments are, and whether they wait for a
 * link: another till may have merged them, too.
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
