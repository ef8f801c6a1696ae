import type { App } from "../../app";
import { MathUtils } from "../../foundation/MathUtils";
import type { Visit } from "../../shell/Visit";
import type { VirtualGiftCardData } from "./GiftCardService";

/** Asks for the value of a virtual gift card. */
export class GiftCardAddValueCtrl {
  readonly quickValues = [5, 10, 25, 50];
  /** Reais. */
  value = 0;

  constructor(
    readonly app: App,
    _visit: Visit,
    private readonly params: { giftCard: Pick<VirtualGiftCardData, "imageRef"> },
  ) {}

  add(value: number): void {
    this.value = MathUtils.add(this.value, value);
  }

  async next(): Promise<void> {
    if (!(this.value > 0)) return;
    const giftCard = { ...this.params.giftCard, amount: this.value };
    await this.app.utilService.navigateWithoutHistory("calderine.giftcardvirtual", { giftCard });
  }
}
