import type { App } from "../app";
import type { SaleCart } from "../cart/SaleCart";

/** Tells how many gifts the customer gets with this sale. */
export function tellGifts({ alertService }: App, { giftsQuantity }: SaleCart): void {
  alertService.info(`Nesta compra você ganhou ${giftsQuantity} ${giftsQuantity > 1 ? "brindes" : "brinde"}!`);
}
