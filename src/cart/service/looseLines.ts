import type { CartItem } from "../CartItem";
import type { SaleCart } from "../SaleCart";

/** The lines of this product that the customer takes from this store, outside of orders and kits. */
export function looseLines({ fiscalItems }: SaleCart, productCode: string): CartItem[] {
  return fiscalItems.filter(
    (line) => line.productCode === productCode && !line.orderNumber && !line.groupCode && !line.showrooming,
  );
}
