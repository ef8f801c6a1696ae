import type { App } from "../app";
import { NothingAddedError } from "../cart/domainErrors";
import type { SaleInfo } from "../catalog/SaleInfo";
import type { Visit } from "../shell/Visit";

/** Puts what the sled has read into the sale, without any question but the cart's own, and says what went in. */
export async function addRead(
  { cartService, snackbar }: App,
  visit: Visit,
  product: SaleInfo,
): Promise<void> {
  try {
    await visit.here(cartService.doAddToCart(product));
    void snackbar.show({ message: `Adicionado ao carrinho: ${product.productDescription}` });
  } catch (failure) {
    if (!(failure instanceof NothingAddedError)) throw failure;
  }
}
