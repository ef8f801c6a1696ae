import type { App } from "../app";

/** A payment at the provider of the customer's wallet. */
export interface EWalletPayment {
  paymentId: string;
  /** Where, for the provider, the customer pays. */
  remoteTerminalId: string;
  walletType: string;
  /** Reais. */
  discountValue?: number;
}

/** Payments that customers make with the wallet on their own phones. */
export class EWalletService {
  constructor(private readonly app: App) {}

  /** The payment counts. */
  confirmPayment(payment: EWalletPayment): Promise<void> {
    return this.tell("confirm", payment);
  }

  /** Gives it back, or takes the offer to pay away. */
  undoPayment(payment: EWalletPayment): Promise<void> {
    return this.tell("undo", payment);
  }

  private async tell(what: "confirm" | "undo", payment: EWalletPayment): Promise<void> {
    await this.app.httpService.post(`/v1/e-wallet/${what}-payment`, payment, { needs: [] });
  }
}
