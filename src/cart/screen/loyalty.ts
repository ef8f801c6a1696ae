import type { CartCtrl } from "../CartCtrl";

/** Lets the customer decide whether his points pay for a part of the sale. */
export async function validateLoyaltyPointsUse(this: CartCtrl): Promise<void> {
  const { alertService, cartService, logService } = this.app;
  const { loyalty_enabled, loyalty_provider } = this.business;
  const { totalDiscount } = this.cart.loyalty;
  if (loyalty_enabled !== true || loyalty_provider !== "PROMO" || !(totalDiscount > 0)) return;

  const question = `Saldo de R$ ${totalDiscount.toFixed(2)} disponível para esta compra. Deseja utilizar?`;
  if (await this.visit.here(alertService.confirm(question, 0, "Fidelidade", "Sim", "Não"))) {
    await cartService.applyLoyaltyDiscount();
    logService.info("Resgate de pontos confirmado.");
  } else {
    cartService.removeLoyaltyDiscounts();
    logService.info("Resgate de pontos recusado.");
  }
}
