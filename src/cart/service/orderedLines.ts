import type { LineSource } from "../CartItem";
import type { SaleCart } from "../SaleCart";

/** What the orders in the sale ask for, where their goods are scanned. */
export function orderedLines({ orderChecking }: Pick<SaleCart, "orderChecking">): LineSource[] {
  return orderChecking?.orders.flatMap(({ fiscalItems }) => fiscalItems) ?? [];
}
