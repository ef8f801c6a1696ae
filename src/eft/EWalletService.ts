import type { App } from "../app";
import type { Digits } from "../foundation/BaseConfig";
import type { HttpResponse } from "../foundation/HttpService";

/** A payment at the provider of the customer's wallet. */
export interface EWalletPayment {
  paymentId: string;
  /** The provider's name for the place where the customer pays. */
  remoteTerminalId: string;
  walletType: string;
  /** Reais. */
  discountValue?: number;
}

interface EWalletPayRequest {
  storeNumber: Digits;
  terminalNumber: Digits;
  orderId: string;
  /** Reais. */
  paymentValue: number;
  /** How the back office draws the code. */
  qrOptions: { width: number; height: number; theme: string };
  walletType: string;
  /** The wallet that the customer has chosen. */
  wallets: EWallet[] | null;
}

/** A QR code for the customer, and the payment that belongs to it. */
export interface EWalletOffer extends Omit<EWalletPayment, "walletType"> {
  qrImage: { mimeType: string; encoding: string; data: string };
  remoteTerminalDescription: string;
  discountId?: string;
}

/** A wallet that the store accepts. It keeps all other fields that the back office sends. */
export interface EWallet {
  walletId: string;
  name: string;
}

/** The payment that the customer has made. */
interface EWalletPaymentResult {
  transactionId?: string;
  billedPaymentMethod?: string;
  walletPaymentMethod?: string;
  walletName?: string;
  walletDocument?: string;
  paymentState?: string;
  paymentDate?: string;
  billedBankCode?: string;
  billedBankName?: string;
  paymentCustomer?: unknown;
  paymentAuthorizationCode?: string;
  paymentAuthorizerCNPJ?: string;
  paymentAuthorizerName?: string;
  customerPaymentVoucher?: string;
}

const ANNOUNCED = ["NONE", "IN_PROGRESS"];
const REFUSED = ["CANCELED", "UNDONE", "ERROR"];
/** The time between two questions about a payment that is not made yet, in milliseconds. */
const PAUSE = 1000;

/** Payments that customers make with the wallet on their own phones. */
export class EWalletService {
  constructor(private readonly app: App) {}

  /** Makes a QR code to pay by. Nobody is charged yet. */
  pay(request: EWalletPayRequest): Promise<EWalletOffer> {
    const needs = ["qrImage", "paymentId"] as const;
    return this.app.httpService.post("/v1/e-wallet/pay", request, { needs });
  }

  /** Waits until the customer has paid. Returns undefined when the payment was given up; fails when it was refused. */
  async waitPayment(
    payment: { paymentId: string; remoteTerminalDescription: string; walletType: string },
    givenUp?: AbortSignal,
  ): Promise<EWalletPaymentResult | undefined> {
    const { clock } = this.app.platform;
    while (!givenUp?.aborted) {
      const answer = await this.askOnce(payment, givenUp);
      if (!answer) continue;
      const { paymentState = "" } = answer;
      if (REFUSED.includes(paymentState)) throw new Error("O pagamento não foi aceito, realize-o novamente.");
      const isPaid = Object.keys(answer).length > 0 && !ANNOUNCED.includes(paymentState);
      if (isPaid) return answer;
      await new Promise<void>((goOn) => clock.after(PAUSE, goOn));
    }
    return undefined;
  }

  /**
   * Returns undefined when the time limit of the back office or of this call is over: then it can be asked again at
   * once. Without a connection nobody knows whether the customer has paid, so that says as little as an empty answer.
   */
  private async askOnce(payment: object, signal?: AbortSignal): Promise<EWalletPaymentResult | undefined> {
    try {
      const options = { needs: [], signal };
      const answer = await this.app.httpService.post("/v1/e-wallet/wait-payment", payment, options);
      return answer || {};
    } catch (failure) {
      const { config, status } = failure as HttpResponse;
      if (signal?.aborted || config?.timedOut || status === 408) return undefined;
      if (status === -1) return {};
      throw failure;
    }
  }

  /** The wallets that the store accepts. */
  availableWallets(request: { storeNumber: Digits; walletType: string }): Promise<{ wallets?: EWallet[] }> {
    return this.app.httpService.post("/v1/e-wallet/available-ewallets", request, { needs: [] });
  }

  confirmPayment(payment: EWalletPayment): Promise<void> {
    return this.tell("confirm", payment);
  }

  /** Gives the money back. If the customer has not paid yet, he can't any more. */
  undoPayment(payment: EWalletPayment): Promise<void> {
    return this.tell("undo", payment);
  }

  /** Gives back a payment whose sale was closed. */
  cancelPayment(payment: EWalletPayment): Promise<void> {
    return this.tell("cancel", payment);
  }

  private async tell(what: "confirm" | "undo" | "cancel", payment: EWalletPayment): Promise<void> {
    await this.app.httpService.post(`/v1/e-wallet/${what}-payment`, payment, { needs: [] });
  }
}
