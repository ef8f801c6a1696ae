import type { App } from "../../app";
import { CodeReader } from "../../capture/CodeReader";
import type { Visit } from "../../shell/Visit";
import { numberIn } from "../numberIn";
import { partQuestion } from "../partQuestion";
import { acceptBalance } from "./acceptBalance";
import type { GiftCard } from "./GiftCardService";

/** Reads the gift card that pays by camera. The next screen asks for its password. */
export class ScannedGiftCardPaymentCtrl {
  readonly reader: CodeReader;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
  ) {
    const camera = {
      inSizeCam: ["2/44/2/52", "2/64/2/64"],
      outSizeCam: ["275/44/0/44", "275/64/0/64"],
      secret: true,
    } as const;
    this.reader = new CodeReader(app, visit, { camera }, (code) => this.search(numberIn(code)));
  }

  private async search(cardNumber: string): Promise<void> {
    const { app, visit } = this;
    const { alertService, giftCardService, paymentService, utilService } = app;
    let card: GiftCard | undefined;
    try {
      card = await visit.here(giftCardService.search(cardNumber));
    } catch (failure) {
      return alertService.restError(failure, "Não foi possível consultar o Cartão Presente");
    }
    if (!card) return alertService.error("Cartão presente não retornado");
    if (card.activated !== true) return alertService.error("Cartão presente não está ativo");
    const { balanceAvailable: balance } = card;
    if (!balance) return alertService.error("Cartão presente já utilizado");

    const payment = paymentService.currentPayment;
    if (!payment) return utilService.navigateWithoutHistory("calderine.paymentmethods");
    if (await acceptBalance(app, visit, payment, balance, partQuestion("cartão", balance)))
      await utilService.navigate("calderine.passwordgiftcardpayment", { giftCard: card });
  }
}
