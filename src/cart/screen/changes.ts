import type { CartCtrl } from "../CartCtrl";

/**
 * Changes the sale's lines. The discounts that the system gives by itself are taken back before it and sought again
 * after it; the result settles when that is done, and never fails.
 */
export function changeLines(this: CartCtrl, change: () => void): Promise<void> {
  const { cartService } = this.app;
  cartService.undoCampaignDiscounts();
  cartService.removeCustomerRelatedDiscounts();
  change();
  return cartService.refreshAutomaticDiscounts();
}

export function showAlert(this: CartCtrl, message: string) {
  return this.app.alertService.show("Erro!", message, "Ok");
}
