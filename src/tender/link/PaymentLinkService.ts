import type { App } from "../app";

/** Pages where customers pay on their own phones. */
export class PaymentLinkService {
  constructor(private readonly app: App) {}

  /** What was paid through the link with this number. */
  async verifyTransaction(orderNumber: string): Promise<unknown> {
    return this.app.httpService.get("/v1/paymentlink/transaction", { orderNumber }, this.options);
  }

  /** Closes the link, and gives back what was paid through it. */
  async cancelCheckoutPayments(request: { orderNumber: string }): Promise<void> {
    await this.app.httpService.post("/v1/paymentlink/undo-checkout", request, this.options);
  }

  private get options() {
    const { paymentlink_service_provider } = this.app.configService.config.business;
    return { provider: paymentlink_service_provider || undefined, needs: [] };
  }
}
