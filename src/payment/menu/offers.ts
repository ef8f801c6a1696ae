import type { PaymentMethodsCtrl } from "../PaymentMethodsCtrl";

// What the store holds for the customer who pays. No voucher, cashback or first-purchase discount is offered yet; they
// join the menu here.

/** Finds the campaigns that a payment of this amount sets off. A down payment is fixed: it brings none. */
export async function updatePaymentCampaigns(this: PaymentMethodsCtrl, value: number): Promise<void> {
  const { busy, paymentDiscounts } = this.app;
  if (this.pendingDownPayment) return;
  await busy.during("Consultando Campanhas. Por favor, aguarde...", paymentDiscounts.findCampaigns(value));
}
