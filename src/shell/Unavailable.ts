import type { App } from "../app";

/** Stands in for every screen that does not exist yet. */
export class Unavailable {
  /** What the operator asked for. */
  readonly subject: string;

  constructor(private readonly app: App) {
    const name = app.screens.current?.state.name ?? "";
    this.subject = name.includes("payment") ? "O pagamento" : "Esta tela";
  }

  async backToSale(): Promise<void> {
    const { cartService, paymentService, utilService } = this.app;
    // A sale that can't be finished keeps no money.
    if (paymentService.isInParcialPayment()) await paymentService.cancel(true);
    if (cartService.hasItems()) await utilService.navigateWithoutHistory("calderine.cart");
    else await utilService.navigateToMainScreen();
  }
}
