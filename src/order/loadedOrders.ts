import type { SaleCart } from "../cart/SaleCart";
import type { Order } from "./Order";

/** The orders that were loaded into the sale. If several were merged into a new one, only that one counts. */
export function loadedOrders({
  currentOrder,
  mergedOrders = [],
}: Pick<SaleCart, "currentOrder" | "mergedOrders">): Order[] {
  return currentOrder ? [currentOrder] : mergedOrders;
}

/** The loaded orders of the sale. In place of a merged order, returns those that it was merged from. */
export function originalOrders({
  currentOrder,
  mergedOrders,
}: Pick<SaleCart, "currentOrder" | "mergedOrders">): Order[] {
  return mergedOrders?.length ? mergedOrders.flatMap(partsOf) : [currentOrder ?? []].flat();
}

/** The orders that this one was merged from, or the order itself. Parts without a number, from the cart, are left out. */
function partsOf(order: Order): Order[] {
  if (order.mergedOrders?.length) return order.mergedOrders.flatMap(partsOf);
  return order.orderNumber ? [order] : [];
}
