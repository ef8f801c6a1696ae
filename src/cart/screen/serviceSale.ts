import type { CartCtrl } from "../CartCtrl";

export async function doNewOperation(this: CartCtrl): Promise<void> {
  const { alertService, cartService, utilService } = this.app;
  const type = cartService.getCurrentServiceOperationType();
  if (type === "GIFT_CARD_RELOAD") await utilService.navigateWithoutHistory("calderine.giftcardsearch");
  else await alertService.error(`Tipo de serviço inválido: ${type}`);
}

export async function cancelOperation(this: CartCtrl): Promise<void> {
  if (await this.app.alertService.confirm("Deseja cancelar a operação?")) await this.clearCart();
}

/** Gives a service back at its provider. Callers need not wait for it: the result is logged. */
export async function undoServiceAuthorization(this: CartCtrl, index: number): Promise<void> {
  const { grantedServices, logService } = this.app;
  const service = this.cart.serviceItems[index];
  if (!service) return;
  logService.info(`Desfazendo autorização do item de serviço de índice ${index}`);
  await grantedServices.giveBack(service);
}
