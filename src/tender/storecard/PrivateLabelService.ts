import type { App } from "../../app";
import type { Digits } from "../../foundation/BaseConfig";
import type { CallOptions, HttpResponse } from "../../foundation/HttpService";
import { Refusal, refusalIn } from "../../payment/Refusal";
import type { PendingPayment } from "../../payment/SalePayment";

/** The request for a payment by store card, with the proof that the card is the customer's. */
export interface PaymentAuthRequest {
  cardNumber: string | undefined;
  /** The holder's document. */
  documentValue: string | undefined;
  operatorNumber: string;
  password?: string;
  /** A photo of the holder's face, enciphered. */
  photo?: string;

  // Fields of the plan.
  installmentsNumber?: number;
  firstInstallmentDate?: string | undefined;
  paymentMethod?: string;
  /** Reais. */
  paymentValue?: number;
  taxIncluded?: boolean;
  insuranceIncluded?: boolean;
}

export interface PaymentAuthResult {
  /** "AUTHORIZED", or "PENDING_AUTHORIZATION": then the app asks again. */
  authStatus?: string;
  message?: string;
  /** The code by which the provider knows the payment from now on. */
  paymentAuthorizationCode: string;
  paymentAuthorizationNSU?: Digits;
}

const WHOLE: CallOptions<HttpResponse<PaymentAuthResult>> = { returnResponse: true, needs: [] };

/** Thrown when the holder has not proved who he is, or can't pay that much. Another attempt may work. */
export class UnsuccessfulPayment extends Refusal {}

/** Payments by the store's own card that the card's own provider authorises. */
export class PrivateLabelService {
  constructor(private readonly app: App) {}

  /** Asks for a payment. Fails with a `Refusal` when the card does not pay. */
  async authorizePayment(request: PaymentAuthRequest): Promise<PaymentAuthResult> {
    const { cartService, httpService } = this.app;
    const body = { ...request, ...this.terminal, coupomNumber: cartService.cart.nsu };
    // Sent only once: by this request the provider can't recognise a repeated payment.
    const options = { ...WHOLE, once: true };
    return decisionIn(await httpService.post("/v1/privatelabel/payment/auth", body, options));
  }

  /** Asks again for a payment that was not decided yet. */
  async paymentStatus(paymentAuthorizationCode: string): Promise<PaymentAuthResult> {
    const path = `/v1/privatelabel/payment/auth/status/${encodeURIComponent(paymentAuthorizationCode)}`;
    return decisionIn(await this.app.httpService.get(path, null, WHOLE));
  }

  confirmPayment(payment: PendingPayment): Promise<void> {
    return this.tell("confirm", payment);
  }

  undoPayment(payment: PendingPayment): Promise<void> {
    return this.tell("undo", payment, this.terminal);
  }

  private get terminal() {
    const { storeNumber, terminalNumber } = this.app.configService.config;
    return { storeNumber, terminalNumber };
  }

  private async tell(what: "confirm" | "undo", payment: PendingPayment, terminal?: object): Promise<void> {
    const { paymentAuthorizationCode, paymentProvider } = payment;
    const request = { paymentAuthorizationCode, ...terminal };
    const options = { provider: paymentProvider?.id, needs: [] };
    await this.app.httpService.post(`/v1/privatelabel/payment/${what}`, request, options);
  }
}

function decisionIn(response: HttpResponse<PaymentAuthResult>): PaymentAuthResult {
  switch (response.data.authStatus) {
    case "AUTHORIZED":
    case "PENDING_AUTHORIZATION":
      return response.data;
    case "UNSUCCESSFUL":
      throw new UnsuccessfulPayment(response);
    default:
      throw refusalIn(response, response.data.authStatus);
  }
}
