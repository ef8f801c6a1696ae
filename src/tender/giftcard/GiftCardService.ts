import type { App } from "../../app";
import type { PendingPayment } from "../../payment/SalePayment";

/** As the payment queue keeps it. While it is only asked for, it has neither value nor authorisation. */
export interface GiftCardPayment extends PendingPayment {
  cardNumber?: string;
  /** What was asked for: reais, with two decimals. */
  amount?: string;
  /** Of one attempt to pay: by it the provider finds what it was asked for. */
  contextUid?: string;
  /** The sale's number. */
  nsu: number;
}

/** Gift cards at the back office, whichever provider issued them. */
export class GiftCardService {
  constructor(private readonly app: App) {}

  async confirmGiftCardPayment(payment: GiftCardPayment): Promise<void> {
    await this.tell("confirm", payment, payment.nsu);
  }

  async undoGiftCardPayment(payment: GiftCardPayment): Promise<void> {
    await this.tell("undo", payment, this.app.configService.nsuControll.currentNSU());
  }

  private async tell(what: "confirm" | "undo", payment: GiftCardPayment, nsu: number): Promise<void> {
    const { httpService, configService } = this.app;
    const { companyNumber, storeNumber, terminalNumber, business } = configService.config;
    const request = {
      cardNumber: payment.cardNumber,
      amount: payment.paymentValue,
      companyNumber,
      storeNumber,
      terminalNumber,
      paymentAuthorizationNSU: payment.paymentAuthorizationNSU,
      nsu,
      cardTypeId: business.giftcard_type ?? null,
      transactionType: "PAYMENT",
      contextUid: payment.contextUid,
    };
    const provider = business.giftcard_service_provider;
    await httpService.post(`/v1/giftcard/${what}`, request, { provider, needs: [] });
  }
}
