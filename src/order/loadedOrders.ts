import type { SaleCart } from "../cart/SaleCart";
import type { Order } from "./Order";

/** The orders that were loaded into the sale. If several were merged into a new one, only that one counts. */
export function loadedOrders({
  currentOrder,
  mergedOrders = [],
}: Pick<SaleCart, "currentOrder" | "mergedOrders">): Order[] {
  return currentOrder ? [currentOrder] : mergedOrders;
}
