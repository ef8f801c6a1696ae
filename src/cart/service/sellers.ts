import type { PopupButton, PopupHandle } from "../../shell/Popups";
import type { CartService } from "../CartService";
import type { Seller } from "../SaleCart";

/** Sets the seller of the sale and of these lines. */
export function registerSellerToSaleItems(
  this: CartService,
  seller: Seller | undefined,
  lines: { salesAssociateNumber?: string | undefined }[] = this.cart.fiscalItems,
): void {
  for (const line of lines) line.salesAssociateNumber = seller?.login;
  this.seller = seller;
}

/** The data of the seller popup, where the operator reads or types the seller's login. */
export interface SellerForm {
  seller: Seller;
  keyboard: string;
}

/** Shows the sale's seller, or asks for his login. The calling screen has him in `sellerDetails` until the popup closes. */
export function showSellerDialog<T = void>(
  this: CartService,
  buttons: PopupButton<T>[] | undefined,
  screen: { sellerDetails?: Seller | undefined },
): PopupHandle<T> {
  const seller = this.seller ?? {};
  const form: SellerForm = { seller, keyboard: this.app.fields.loginKeyboardType };
  screen.sellerDetails = seller;
  const popup = this.app.popups.show<T>({
    title: "Vendedor",
    subtitle: "Dados do Vendedor",
    view: "views/sellers",
    ctrl: form,
    buttons: buttons ?? [{ text: "Fechar", main: true }],
  });
  popup.then(() => {
    screen.sellerDetails = undefined;
  });
  return popup;
}
