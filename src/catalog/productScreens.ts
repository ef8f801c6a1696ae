import type { App } from "../app";
import type { ScreenName } from "../shell/states";
import type { Visit } from "../shell/Visit";
import { completed } from "./completed";
import type { SaleInfo } from "./SaleInfo";
import { StockWindow } from "./StockWindow";

/** Shows the product's stock in all stores. If the operator sells some of it, he returns to `prevState`. */
export async function lookupInventory(
  app: App,
  visit: Visit,
  chosen: SaleInfo,
  prevState: ScreenName,
): Promise<void> {
  const { alertService, busy, productService } = app;
  const search = async () => {
    const [product, stock] = await Promise.all([
      completed(app, chosen),
      productService.lookupInventory(chosen.productCode),
    ]);
    if (!stock.productInventories?.length) throw new Error("Estoque não encontrado!");
    return [product, stock.productInventories] as const;
  };
  try {
    const found = await visit.here(busy.during("Consultando estoque...", search()));
    new StockWindow(app, ...found, visit, prevState);
  } catch (failure) {
    alertService.restError(failure, "Erro consultando estoque de produto no servidor!");
  }
}

/** Adds the product to the operator's favourites, or removes it from them. */
export function toggleFavorite({ favoriteService }: App, product: SaleInfo): Promise<void> {
  return favoriteService.isFavorite(product)
    ? favoriteService.removeFavorite(product)
    : favoriteService.addFavorite(product);
}
