import type { LineSource } from "../CartItem";
import type { SaleCart } from "../SaleCart";

/** The lines of the loaded orders whose goods the operator has to scan; none when nothing has to be scanned. */
export function orderedLines({ orderChecking }: Pick<SaleCart, "orderChecking">): LineSource[] {
  return orderChecking?.orders.flatMap(({ fiscalItems }) => fiscalItems) ?? [];
}
