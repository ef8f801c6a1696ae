import type { App } from "../../app";
import type { ServiceItem } from "../../cart/SaleCart";
import { uuid } from "../../foundation/uuid";
import type { Visit } from "../../shell/Visit";
import { addServices, PRODUCTS_IN_SALE } from "./addServices";
import { cardInSale } from "./cardInSale";
import type { GiftCard } from "./GiftCardService";

/** Loads a gift card: with most providers at once, with "PROMO" when the sale is paid. */
export class GiftCardInfoCtrl {
  readonly giftCard: GiftCard;
  /** The amount to load, in reais. */
  value = 0;
  private isLoading = false;
  /** A load that got no answer, and may have been made. */
  private doubtful: ServiceItem | undefined;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
    { giftCard }: { giftCard: GiftCard },
  ) {
    this.giftCard = giftCard;
  }

  private get isLoadedLater(): boolean {
    return this.app.configService.config.business.giftcard_service_provider === "PROMO";
  }

  /** A card that is loaded at once must be new; one that is loaded later must be in use. */
  get canReload(): boolean {
    const { activated, maxReloadValue = this.value, minReloadValue = 0 } = this.giftCard;
    const isWithin = this.value > 0 && this.value >= minReloadValue && this.value <= maxReloadValue;
    return isWithin && Boolean(activated) === this.isLoadedLater;
  }

  async reload(): Promise<void> {
    const { app, giftCard } = this;
    const { alertService, busy, cartService } = app;
    if (this.isLoading || !this.canReload) return;
    if (cartService.hasProducts()) return alertService.warn(PRODUCTS_IN_SALE);
    if (cardInSale(app, giftCard.cardNumber)) return;
    this.isLoading = true;
    try {
      await addServices(app, this.visit, async () => [
        this.isLoadedLater
          ? this.item(giftCard.cardNumber, this.value)
          : await busy.during("Por favor, aguarde...", () => this.loadNow()),
      ]);
    } catch (failure) {
      await this.visit.here(alertService.restError(failure, "Erro ao recarregar cartão presente."));
    }
    this.isLoading = false;
  }

  private async loadNow(): Promise<ServiceItem> {
    const { value, visit } = this;
    // The same amount is asked for under the same number, since it may have been loaded already. For another amount,
    // the first one is given back.
    if (this.doubtful?.value !== value) await this.giveBackDoubtful();
    const item = this.doubtful ?? { ...this.item(this.giftCard.cardNumber, value), contextUid: uuid() };
    const { contextUid = "", documentNumber = "" } = item;
    const request = { cardNumber: documentNumber, amount: value, contextUid };
    try {
      const loaded = await this.app.grantedServices.ask(item, async () => {
        const answer = await this.app.giftCardService.reload(request);
        const { amount, cardNumber, nsuNumber, receiptText } = answer;
        return { ...item, documentNumber: cardNumber, receiptText, value: amount, nsuNumber };
      });
      this.doubtful = undefined;
      return loaded;
    } catch (failure) {
      if (item._mayBeDone) this.doubtful = item;
      visit.onEnd(this.giveBackDoubtful);
      throw failure;
    }
  }

  private readonly giveBackDoubtful = async (): Promise<void> => {
    const { doubtful } = this;
    this.doubtful = undefined;
    if (doubtful) await this.app.grantedServices.giveBack(doubtful);
  };

  private item(documentNumber: string, value: number): ServiceItem {
    return { operationType: "GIFT_CARD_RELOAD", documentNumber, value };
  }
}
