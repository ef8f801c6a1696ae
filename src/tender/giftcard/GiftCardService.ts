import type { App } from "../../app";
import type { Digits } from "../../foundation/BaseConfig";
import type { CallOptions, HttpResponse } from "../../foundation/HttpService";
import { amountIn, lastDigits } from "../../foundation/values";
import { Refusal, refusalIn } from "../../payment/Refusal";
import type { PendingPayment } from "../../payment/SalePayment";

/** A gift card as the search finds it. Amounts are in reais. */
export interface GiftCard {
  cardNumber: string;
  /** Missing with some providers. */
  activated?: boolean;
  balanceAvailable: number;
  expirationDate?: string;
  minReloadValue?: number | undefined;
  maxReloadValue?: number | undefined;
}

/** The request to take a payment from a card. */
interface GiftCardAuthRequest {
  /** Reais, with two decimals. */
  amount: string;
  cardNumber: string;
  /** The password has one of these names, depending on the provider. */
  password?: string;
  securityCode?: string;
  companyNumber: Digits;
  storeNumber: Digits;
  terminalNumber: Digits;
  nsu: number;
  cardTypeId: string | null;
  /** Identifies one attempt to pay. The provider finds the attempt by it. */
  contextUid: string;
}

export interface GiftCardAuthResult {
  paymentAuthorizationNSU?: string;
  responseCode?: string;
  message?: string;
  cardNumber?: string;
  customerPaymentVoucher?: string;
  providerName?: string;
}

/** A payment in the payment queue. Until it is granted, it has neither value nor authorisation. */
export interface GiftCardPayment extends PendingPayment {
  cardNumber?: string;
  amount?: string;
  contextUid?: string;
  /** The sale's number. */
  nsu: number;
  /** The provider that has granted it. */
  provider: string;
}

/** A request to load a card. */
interface GiftCardReload {
  cardNumber: string;
  /** Reais. */
  amount: number;
  /** Identifies one load, so that a repeated request does not load the card twice. */
  contextUid: string;
}

interface GiftCardReloadResult {
  cardNumber: string;
  /** The loaded amount, in reais. */
  amount: number;
  /** The provider's number for this load. */
  nsuNumber: string;
  receiptText?: string;
}

/** A design for virtual cards. */
export interface VirtualCardLayout {
  reference: string;
  url: string;
}

/** A virtual card that one person buys for another. */
export interface VirtualGiftCardData {
  /** The reference of its design. */
  imageRef: string;
  /** Reais. */
  amount: number;
  sender: { name: string; email: string; document: string };
  recipient: { name: string; email: string; phone: string };
  deliveryDate: Date;
  deliveryMessage: string;
}

interface VirtualCardCreateResult {
  checkoutOrderID?: string;
  certInfos?: { givexNumber: string; orderAddressID: string }[];
}

/** The back office's calls about gift cards, for all providers. */
export class GiftCardService {
  constructor(private readonly app: App) {}

  /** Finds a card. Returns nothing when there is no such card. */
  async search(cardNumber: string): Promise<GiftCard | undefined> {
    const request = { cardNumber, ...this.terminal, nsu: this.sixDigitNsu, cardTypeId: this.cardTypeId };
    const answer = await this.post<{ giftCard?: GiftCard | null } | null>("giftcard/search", request);
    const card = answer?.giftCard;
    if (!card) return undefined;
    return {
      ...card,
      balanceAvailable: amountIn(card.balanceAvailable) ?? 0,
      minReloadValue: amountIn(card.minReloadValue),
      maxReloadValue: amountIn(card.maxReloadValue),
    };
  }

  /** Loads a card at once. */
  reload(reload: GiftCardReload): Promise<GiftCardReloadResult> {
    return this.load("reload", reload);
  }

  /** Loads a card once its sale is paid. */
  atomicReload(reload: GiftCardReload): Promise<GiftCardReloadResult> {
    return this.load("atomicReload", reload);
  }

  /** Takes a payment from a card. Fails with a `Refusal` when the card does not pay. */
  async authGiftCardPayment(request: GiftCardAuthRequest): Promise<GiftCardAuthResult> {
    const response: HttpResponse<GiftCardAuthResult | null> = await this.post("giftcard/auth", request, {
      returnResponse: true,
    });
    const { data } = response;
    const isPromo = this.provider === "PROMO";
    if (data && (isPromo ? data.paymentAuthorizationNSU : data.responseCode === "00")) return data;
    // "PROMO" refuses by leaving out the authorisation, even without a text. The payment queue then undoes the payment.
    throw data && isPromo ? new Refusal(response) : refusalIn(response, data?.responseCode);
  }

  async confirmGiftCardPayment(payment: GiftCardPayment): Promise<void> {
    await this.tell("confirm", payment, payment.nsu);
  }

  async undoGiftCardPayment(payment: GiftCardPayment): Promise<void> {
    await this.tell("undo", payment, this.app.configService.nsuControll.currentNSU());
  }

  /** The designs to choose from. When there are none, a text may tell why. */
  async queryVirtualCardLayouts(): Promise<{ layouts: VirtualCardLayout[]; message?: string | undefined }> {
    type Answer = { layouts?: VirtualCardLayout[] | null; message?: string } | null;
    const request = { ...this.terminal, nsu: this.sixDigitNsu };
    const { layouts, message } = (await this.post<Answer>("virtual-giftcard/queryLayouts", request)) ?? {};
    return { layouts: layouts ?? [], message };
  }

  /** Creates the card at once. Its recipient gets a message about it. */
  createVirtualCard(card: VirtualGiftCardData): Promise<VirtualCardCreateResult> {
    const { amount, deliveryDate, deliveryMessage, imageRef: reference, recipient, sender } = card;
    const ecert = { amount, reference, recipient, deliveryDate, deliveryMessage };
    const request = { ...this.terminal, nsu: this.sixDigitNsu, sender, cardCreationEcerts: [ecert] };
    // Sent only once: the provider can't recognise a repeated request.
    return this.post("virtual-giftcard/create", request, { once: true, needs: ["certInfos"] });
  }

  get cardTypeId(): string | null {
    return this.business.giftcard_type ?? null;
  }

  private get business() {
    return this.app.configService.config.business;
  }
  private get provider(): string {
    return this.business.giftcard_service_provider;
  }
  private get terminal() {
    const { companyNumber, storeNumber, terminalNumber } = this.app.configService.config;
    return { companyNumber, storeNumber, terminalNumber };
  }
  private get sixDigitNsu(): string {
    return lastDigits(this.app.configService.nsuControll.currentNSU(), 6);
  }

  /** Loads a card. Fields that the provider leaves out are taken from the request. */
  private async load(
    how: string,
    { cardNumber, amount, contextUid }: GiftCardReload,
  ): Promise<GiftCardReloadResult> {
    const { cardTypeId, terminal } = this;
    const request = { cardNumber, amount, ...terminal, nsu: this.sixDigitNsu, cardTypeId, contextUid };
    const answer = await this.post<GiftCardReloadResult>(`giftcard/${how}`, request, {
      needs: ["nsuNumber"],
    });
    return {
      ...answer,
      cardNumber: answer.cardNumber || cardNumber,
      amount: amountIn(answer.amount) || amount,
    };
  }

  private async tell(what: "confirm" | "undo", payment: GiftCardPayment, nsu: number): Promise<void> {
    const request = {
      cardNumber: payment.cardNumber,
      amount: payment.paymentValue,
      ...this.terminal,
      paymentAuthorizationNSU: payment.paymentAuthorizationNSU,
      nsu,
      cardTypeId: this.cardTypeId,
      transactionType: "PAYMENT",
      contextUid: payment.contextUid,
    };
    await this.post(`giftcard/${what}`, request, { provider: payment.provider });
  }

  private post<T>(path: string, request: object, options: CallOptions<T> = {}): Promise<T> {
    const { provider } = this;
    return this.app.httpService.post<T>(`/v1/${path}`, request, { provider, needs: [], ...options });
  }
}
