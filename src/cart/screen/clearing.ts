import type { CartCtrl } from "../CartCtrl";

/** Asks, and empties the sale of its products. */
export async function confirmClearCart(this: CartCtrl): Promise<void> {
  const { alertService, cartService, logService, utilService } = this.app;
  if (!(await alertService.confirm("Deseja limpar os itens atuais e reiniciar a leitura?"))) return;
  await releaseReservations(this);
  try {
    cartService.removeAllItems();
    await utilService.navigateToMainSearchScreen();
  } catch (failure) {
    logService.error("Erro ao remover ítens do carrinho.", failure);
  }
}

/** Asks, and starts a new sale. An app that another one opened for this sale closes instead. */
export async function doNewOrderAction(this: CartCtrl): Promise<void> {
  const { alertService, fields, startUp } = this.app;
  if (fields.externallyLoadedApp) await startUp.exitApp();
  else if (await alertService.confirm("Deseja iniciar uma nova venda?")) await this.cancelInventories();
}

export async function cancelInventories(this: CartCtrl): Promise<void> {
  await releaseReservations(this);
  await this.clearCart();
}

/** A new sale. Payments that the old one has taken are given back first. */
export async function clearCart(this: Pick<CartCtrl, "app" | "visit">): Promise<void> {
  const { cartService, paymentService, utilService } = this.app;
  if (paymentService.isInParcialPayment()) await this.visit.here(paymentService.cancel(true));
  cartService.initCart();
  await utilService.navigateToMainScreen();
}

/** Whoever signed in since then has a sale of his own, which is left alone. */
async function releaseReservations({ app, visit }: CartCtrl): Promise<void> {
  await visit.here(app.busy.during("Por favor, aguarde...", app.productService.releaseReservations()));
}
