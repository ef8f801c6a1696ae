import type { App } from "../app";
import { formatMoney } from "../foundation/money";
import type { SaleInfo } from "./SaleInfo";

/** Returns the full, current data of a product. A summary lacks its type and other fields, and may have an old price. */
export async function completed(
  { favoriteService, productService }: App,
  chosen: SaleInfo,
): Promise<SaleInfo> {
  if (chosen.productType) return chosen;
  const product = await productService.fetch(chosen.productCode);
  if (!product) throw new Error("Nenhum produto encontrado");
  favoriteService.updatePrice(product);
  return renewed(product, chosen);
}

/**
 * Tells the operator when the price has changed since he saw it, as the customer may have heard the old one. Pass the
 * price that was `seen`: a favourite's own object has the new one by now.
 */
export function tellNewPrice({ alertService }: App, seen: number | undefined, product: SaleInfo): void {
  const { productDescription, unitValue } = product;
  if (seen && unitValue && seen !== unitValue)
    void alertService.warn(
      `O preço de ${productDescription} mudou de ${formatMoney(seen)} para ${formatMoney(unitValue)}.`,
    );
}

/** Returns the product that was found now, with the data that a reader or the operator had added to the earlier one. */
export function renewed(found: SaleInfo, before: SaleInfo): SaleInfo {
  const { epcTag, itemUuid, showrooming, soldByStyle } = before;
  return { ...found, epcTag, itemUuid, showrooming, soldByStyle };
}
