import type { App } from "../app";

/** Stands in for every screen that does not exist yet. */
export class Unavailable {
  /** What the operator asked for. */
  readonly subject: string;

  constructor(private readonly app: App) {
    const isPayment = app.screens.current?.state.name.includes("payment");
    this.subject = isPayment ? "O pagamento" : "Esta tela";
  }

  async backToSale(): Promise<void> {
    const { cartService, utilService } = this.app;
    if (cartService.hasItems()) await utilService.navigateWithoutHistory("calderine.cart");
    else await utilService.navigateToMainScreen();
  }
}
