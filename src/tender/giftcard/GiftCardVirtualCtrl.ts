import type { App } from "../../app";
import type { ServiceItem } from "../../cart/SaleCart";
import { EmailEntry } from "../../foundation/entries/EmailEntry";
import { mayHaveHappened } from "../../foundation/failures";
import { oneAtATime } from "../../shell/oneAtATime";
import type { Visit } from "../../shell/Visit";
import { addServices, PRODUCTS_IN_SALE } from "./addServices";
import type { VirtualGiftCardData } from "./GiftCardService";

const PERHAPS = "O cartão pode ter sido criado. Confira com a administradora antes de criar outro.";
const FAILED = "Não foi possível ao criar Cartão Presente virtual.";

/** Asks who gives a virtual gift card to whom, and when it is sent. */
export class GiftCardVirtualCtrl {
  readonly sender: { name: string; document: string };
  readonly senderEmail: EmailEntry;
  readonly recipient = { name: "", phone: "" };
  readonly recipientEmail: EmailEntry;
  deliveryDate: Date;
  deliveryMessage = "";
  /** Only the sale's customer can be the sender. */
  readonly isSenderFixed: boolean;
  private readonly alone = oneAtATime();

  constructor(
    readonly app: App,
    private readonly visit: Visit,
    private readonly params: { giftCard: Pick<VirtualGiftCardData, "imageRef" | "amount"> },
  ) {
    const { document, email, name } = app.cartService.cart.customer ?? {};
    this.sender = { name: name ?? "", document: document ?? "" };
    this.senderEmail = new EmailEntry(app, email);
    this.recipientEmail = new EmailEntry(app);
    this.deliveryDate = app.platform.clock.now();
    const { business } = app.configService.config;
    this.isSenderFixed = business.gift_card_mandatory_customer_identification === true;
  }

  get today(): Date {
    return new Date(this.app.platform.clock.now().setHours(0, 0, 0, 0));
  }

  get isValid(): boolean {
    const { defaultEmail: from } = this.senderEmail;
    const { defaultEmail: to } = this.recipientEmail;
    return Boolean(from && to && this.sender.document) && this.deliveryDate >= this.today;
  }

  async create(): Promise<void> {
    const { alertService, cartService, userService, utilService } = this.app;
    if (!this.isValid) return;
    const { document } = userService.currentUser;
    if (document && digitsOf(document) === digitsOf(this.sender.document))
      return alertService.error("Proibido auto serviço!");
    if (cartService.hasProducts()) return alertService.warn(PRODUCTS_IN_SALE);
    await this.alone(async () => {
      try {
        await addServices(this.app, this.visit, () => this.askForCard());
      } catch (failure) {
        // Tells even an operator who has left the screen: nobody can take this card back from here.
        await alertService.restError(failure, FAILED);
        if (mayHaveHappened(failure)) await alertService.warn(PERHAPS);
        if (!this.visit.ended) await utilService.navigateWithoutHistory("calderine.giftcardmenu");
      }
    });
  }

  /**
   * Creates the card. If the app ends before the answer comes, the next start tells the operator that the card may
   * exist.
   */
  private async askForCard(): Promise<ServiceItem[]> {
    const { giftCard } = this.params;
    let services!: Promise<ServiceItem[]>;
    await this.app.paymentProcessor.ask(
      { type: "VIRTUAL_GIFT_CARD", paymentValue: giftCard.amount },
      async () => {
        services = this.createCard();
        // Ignored here: the failure is reported where the result is awaited.
        await services.catch(() => {});
        return undefined;
      },
    );
    return services;
  }

  /** Creates the card, and returns a service for the sale. There may be several cards, with a service each. */
  private async createCard(): Promise<ServiceItem[]> {
    const { deliveryDate, deliveryMessage, params } = this;
    const sender = { ...this.sender, email: this.senderEmail.defaultEmail ?? "" };
    const recipient = { ...this.recipient, email: this.recipientEmail.defaultEmail ?? "" };
    const card = { ...params.giftCard, sender, recipient, deliveryDate, deliveryMessage };
    const creating = this.app.giftCardService.createVirtualCard(card);
    const { certInfos = [], checkoutOrderID = "" } = await this.app.busy.during(
      "Criando Cartão...",
      creating,
    );
    if (!certInfos.length) throw new Error(FAILED);
    const services = certInfos.map(({ givexNumber, orderAddressID }) => ({
      operationType: "VIRTUAL_GIFT_CARD_RELOAD",
      documentNumber: givexNumber,
      nsuNumber: orderAddressID,
      authorizerCode: checkoutOrderID,
      value: card.amount,
      recipientEmail: recipient.email,
      senderName: sender.name,
      senderDocument: sender.document,
      recipientName: recipient.name,
    }));
    await this.app.grantedServices.keep(services).catch(() => {});
    return services;
  }
}

function digitsOf(document: string): string {
  return document.replace(/\D/g, "");
}
