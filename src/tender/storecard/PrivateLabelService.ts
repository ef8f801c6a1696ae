import type { App } from "../../app";
import type { PendingPayment } from "../../payment/SalePayment";

/** Payments by the store's own card that a provider of their own authorises. */
export class PrivateLabelService {
  constructor(private readonly app: App) {}

  confirmPayment(payment: PendingPayment): Promise<void> {
    return this.tell("confirm", payment);
  }

  undoPayment(payment: PendingPayment): Promise<void> {
    const { storeNumber, terminalNumber } = this.app.configService.config;
    return this.tell("undo", payment, { storeNumber, terminalNumber });
  }

  private async tell(what: "confirm" | "undo", payment: PendingPayment, terminal?: object): Promise<void> {
    const { paymentAuthorizationCode, paymentProvider } = payment;
    const request = { paymentAuthorizationCode, ...terminal };
    const options = { provider: paymentProvider?.id, needs: [] };
    await this.app.httpService.post(`/v1/privatelabel/payment/${what}`, request, options);
  }
}
