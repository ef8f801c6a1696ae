import type { App } from "../../app";
import { localNumber } from "../../customer/personFields";
import { cloneDeep } from "../../foundation/values";
import { messageMeans } from "./messageMeans";

const DIGITS = 11;

/** Asks for the phone that gets the payment link: the customer may want it on another one. */
export class PaymentlinkCustomerConfirmationCtrl {
  readonly means: string[];
  mean: string;
  /** Digits only. */
  phoneNumber: string;

  constructor(readonly app: App) {
    const { meanOfSendingMessage, messageReceiverCustomer } = app.cartService.cart.paymentLinkSettings;
    this.means = messageMeans(app);
    this.mean = this.means.includes(meanOfSendingMessage) ? meanOfSendingMessage : (this.means[0] ?? "");
    this.phoneNumber = localNumber(messageReceiverCustomer.phoneNumber);
  }

  get isValid(): boolean {
    return this.phoneNumber.length === DIGITS;
  }

  async confirm(): Promise<void> {
    const { alertService, cartService, messagingService, utilService } = this.app;
    const { paymentLinkSettings: settings } = cartService.cart;
    if (!this.isValid) return;
    if (!messagingService.isPhoneNumberValid(this.phoneNumber)) return alertService.warn("Telefone inválido");
    cartService.cart.paymentLinkSettings = {
      meanOfSendingMessage: this.mean || settings.meanOfSendingMessage,
      messageReceiverCustomer: {
        ...cloneDeep(settings.messageReceiverCustomer),
        phoneNumber: this.phoneNumber,
      },
    };
    await utilService.navigate("calderine.paymentlink");
  }

  async cancel(): Promise<void> {
    await this.app.utilService.navigateWithoutHistory("calderine.paymentmethods");
  }
}
