import { roundTotal } from "../../cart/service/totals";
import type { PaymentMethodsCtrl } from "../PaymentMethodsCtrl";

/**
 * Finds the campaigns that a payment of this amount triggers. The amount of a down payment is fixed, so it has none.
 */
export async function updatePaymentCampaigns(this: PaymentMethodsCtrl, value: number): Promise<void> {
  const { busy, paymentDiscounts } = this.app;
  if (this.pendingDownPayment) return;
  await busy.during(
    "Consultando Campanhas. Por favor, aguarde...",
    paymentDiscounts.storePaymentCampaigns(value),
  );
}

/** Gives a discount to a customer who pays a whole sale of products with a store card for the first time. */
export function addFirstPurchaseDiscount({ app, customer }: PaymentMethodsCtrl, value: number): void {
  const { cartService, paymentService } = app;
  const { cart } = cartService;
  const factor = customer?.firstPurchaseDiscountPercentage ?? 0;
  const isOfProducts = !cartService.hasServiceItems() && !cartService.hasNonFiscalItems();
  const isWhole = value >= cart.totalValue && isOfProducts;
  if (!(factor > 0) || !isWhole || paymentService.isPendingDownPayment()) return;
  const discount = roundTotal((cart.totalValue * factor) / 100);
  cartService.replaceDiscount({ source: "FIRST_PURCHASE", factor, value: discount });
  cart.firstPurchaseDiscountValue = discount;
}
