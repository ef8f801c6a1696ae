import type { App } from "../../app";
import { SalePaymentTypes } from "../../payment/SalePayment";
import type { Visit } from "../../shell/Visit";
import { messageMeans } from "./messageMeans";
import type { PaymentLinkCheckoutResult } from "./PaymentLink";

/** A link that pays a sale. The payment queue has it from the beginning, and undoes it unless the sale is made. */
export class SaleLink {
  readonly number: string;
  /** The link, once it exists. */
  made: PaymentLinkCheckoutResult | undefined;

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
  ) {
    this.number = app.paymentLinkService.getOrderNumber();
    const [mean, ...others] = messageMeans(app);
    if (mean && !others.length) this.settings.meanOfSendingMessage = mean;
  }

  private get settings() {
    return this.app.cartService.cart.paymentLinkSettings;
  }

  async make(value: number): Promise<void> {
    const { paymentLinkService, paymentProcessor } = this.app;
    const request = paymentLinkService.linkRequest(value, {
      orderNumber: this.number,
      paymentPlans: paymentLinkService.getPlansQuor(value),
      messageProtocol: this.settings.meanOfSendingMessage,
    });
    this.made = await this.visit.here(paymentLinkService.checkout(request));
    // Stored on the device before the customer gets the link.
    await paymentProcessor.pushSalePayment({
      type: SalePaymentTypes.SALE_PAYMENT_LINK,
      paymentCodeMethod: "PAYMENT_LINK",
      paymentValue: value,
      paymentAuthorizationNSU: this.number,
    });
  }

  /** Sends the link to the customer's phone. Fails with a text for the operator. */
  async send(): Promise<void> {
    const { messagingService } = this.app;
    const { meanOfSendingMessage, messageReceiverCustomer } = this.settings;
    const { phoneNumber = "" } = messageReceiverCustomer;
    const { message = "", messageContentParameters, messageContentType } = this.made ?? {};
    const content = [message, messageContentType, messageContentParameters] as const;
    const isSms = meanOfSendingMessage === "SMS";
    try {
      if (isSms) await messagingService.sendSms(undefined, phoneNumber, ...content);
      else await messagingService.sendWhatsApp(undefined, phoneNumber, ...content);
    } catch {
      throw new Error(`Não foi possível enviar dados do link via ${isSms ? "SMS" : "WhatsApp"}.`);
    }
  }

  /** Closes the link and gives back what was paid through it. Never fails. */
  async takeBack(): Promise<void> {
    const { paymentLinkService, paymentProcessor } = this.app;
    if (!this.made) return;
    paymentProcessor.undoPayment(
      ({ data, type }) =>
        type === "PAYMENT_LINK" && (data.undo as { orderNumber: string }).orderNumber === this.number,
    );
    await paymentLinkService.giveUpLink(this.number);
  }
}
