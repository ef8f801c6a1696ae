import type { App } from "../app";
import { formatMoney } from "../foundation/money";
import { type SaleInfo, startingQuantity } from "./SaleInfo";

/** The full record, where this one is a summary; and where it is a favourite's, which is as old as the sign-in. */
export async function completed(
  { favoriteService, productService }: App,
  chosen: SaleInfo,
): Promise<SaleInfo> {
  if (chosen.productType && !favoriteService.keeps(chosen)) return chosen;
  const { items } = await productService.search({ code: chosen.productCode });
  const [product] = items;
  if (!product) throw new Error("Nenhum produto encontrado");
  favoriteService.updatePrice(product);
  // Of a summary nobody could tell yet that it is sold in packages.
  const { quantitySold = 1, productType } = chosen;
  return renewed(product, chosen, productType ? quantitySold : quantitySold * startingQuantity(product));
}

/** The customer may have heard the price that the operator saw before: a favourite's record has the new one by now. */
export function tellNewPrice({ alertService }: App, seen: number | undefined, product: SaleInfo): void {
  const { productDescription, unitValue } = product;
  if (seen && unitValue && seen !== unitValue)
    void alertService.warn(
      `O preço de ${productDescription} mudou de ${formatMoney(seen)} para ${formatMoney(unitValue)}.`,
    );
}

/** The record just found, with what a reader and the operator had put on the one before. */
export function renewed(found: SaleInfo, before: SaleInfo, quantitySold: number | undefined): SaleInfo {
  const { epcTag, itemUuid, showrooming, soldByStyle } = before;
  return { ...found, quantitySold, epcTag, itemUuid, showrooming, soldByStyle };
}
