import { isPackaged, type SaleInfo } from "../catalog/SaleInfo";
import { formatMoney } from "../foundation/money";

/** The price of one sale unit. */
export function productPrice(product: SaleInfo): string {
  const { unitValue, saleUnit } = product;
  if (!unitValue) return "Indisponível";
  const price = formatMoney(unitValue);
  return saleUnit && isPackaged(product) ? `${price}/${saleUnit}` : price;
}
