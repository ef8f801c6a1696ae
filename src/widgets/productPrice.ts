import type { SaleInfo } from "../catalog/SaleInfo";
import { formatMoney } from "../foundation/money";

/** The price of one sale unit. */
export function productPrice({ unitValue, productType, saleUnit }: SaleInfo): string {
  if (!unitValue) return "Indisponível";
  const price = formatMoney(unitValue);
  return productType === "MINIMUM_SALE_UNIT" && saleUnit ? `${price}/${saleUnit}` : price;
}
