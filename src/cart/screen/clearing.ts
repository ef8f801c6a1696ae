import type { CartCtrl } from "../CartCtrl";

/** Removes all products from the sale, after a question to the operator. */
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

/** Starts a new sale, after a question. An app that another one has opened for this sale closes instead. */
export async function doNewOrderAction(this: CartCtrl): Promise<void> {
  const { alertService, fields, startUp } = this.app;
  if (fields.externallyLoadedApp) await startUp.exitApp();
  else if (await alertService.confirm("Deseja iniciar uma nova venda?")) await this.cancelInventories();
}

export async function cancelInventories(this: CartCtrl): Promise<void> {
  await releaseReservations(this);
  await this.clearCart();
}

/** Starts a new sale. If the old one has payments, they are undone first. */
export async function clearCart(this: Pick<CartCtrl, "app" | "visit">): Promise<void> {
  const { cartService, paymentService, utilService } = this.app;
  if (paymentService.isInParcialPayment()) await this.visit.here(paymentService.cancel(true));
  cartService.initCart();
  await utilService.navigateToMainScreen();
}

/**
 * Releases the stock that is reserved for this sale. If another operator signs in meanwhile, `visit.here` never
 * settles, and his sale stays as it is.
 */
async function releaseReservations({ app, visit }: CartCtrl): Promise<void> {
  await visit.here(app.busy.during("Por favor, aguarde...", app.productService.releaseReservations()));
}
