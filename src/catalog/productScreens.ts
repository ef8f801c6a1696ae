import type { App } from "../app";
import type { ScreenName } from "../shell/states";
import type { Visit } from "../shell/Visit";
import { completed } from "./completed";
import type { SaleInfo } from "./SaleInfo";
import { StockWindow } from "./StockWindow";

/** Opens the product's detail in place of the screen that shows it. The operator returns to `prevState`. */
export async function openProductDetails(
  app: App,
  visit: Visit,
  product: SaleInfo,
  params: { prevState: ScreenName; isPartnerItemReady?: boolean },
): Promise<void> {
  await visit.here(loadShowcase(app, product));
  await app.utilService.navigateWithoutHistory("calderine.productdetail", {
    currentItem: product,
    ...params,
  });
}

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

/** Loads the media and long descriptions that the detail screen shows. If some can't be loaded, they are missing there. */
export async function loadShowcase(app: App, product: SaleInfo): Promise<void> {
  const { product_medias_enabled, product_details_enabled } = app.configService.config.business;
  const work: Promise<void>[] = [];
  if (product_medias_enabled === true) work.push(loadMedia(app, product));
  if (product_details_enabled === true) work.push(loadDetails(app, product));
  if (work.length) await app.busy.during("Por favor, aguarde...", Promise.all(work));
}

/** Adds the product to the operator's favourites, or removes it from them. */
export function toggleFavorite({ favoriteService }: App, product: SaleInfo): Promise<void> {
  return favoriteService.isFavorite(product)
    ? favoriteService.removeFavorite(product)
    : favoriteService.addFavorite(product);
}

async function loadMedia({ logService, mediaService }: App, product: SaleInfo): Promise<void> {
  try {
    product.media = (await mediaService.searchProductMedia(product.productCode)).mediaDetails;
  } catch (failure) {
    product.media = undefined;
    logService.error("Erro ao consultar mídias do produto no servidor: ", failure);
  }
}

async function loadDetails({ logService, productService }: App, product: SaleInfo): Promise<void> {
  try {
    const { details, fullDetails } = await productService.getProductDetails(product.productCode);
    product.productDetails = { details, fullDetails };
  } catch (failure) {
    product.productDetails = undefined;
    logService.error("Erro ao consultar detalhes do produto no servidor: ", failure);
  }
}
