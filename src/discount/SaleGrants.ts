import type { App } from "../app";
import { MathUtils } from "../foundation/MathUtils";

/** The discounts that somebody gave on the whole sale. Those of an order stay as they are. */
export class SaleGrants {
  /** The value of the goods, before discounts, for which they were given. */
  private grantedFor = 0;

  constructor(private readonly app: App) {
    app.initCartObservers.add(() => {
      this.grantedFor = 0;
    });
  }

  /** Notes the value of the goods. Call it when somebody gives such a discount. */
  noteGrant(): void {
    this.grantedFor = this.valueOfGoods;
  }

  /**
   * Adapts the discounts. When the value of the goods falls, they fall, too; they never rise. They are removed with the
   * last product.
   */
  followGoods(): void {
    const { cartService } = this.app;
    const { cart } = cartService;
    const { grantedFor, valueOfGoods: left } = this;
    if (left >= grantedFor) return;
    this.grantedFor = left;
    for (const discount of cart.discounts)
      if (discount.source === "RULE" && discount.type !== "PERCENT")
        discount.value = MathUtils.round((discount.value * left) / grantedFor);
    cart.discounts = cart.discounts.filter(({ source, value }) => source !== "RULE" || (left && value));
    cartService.updateCartTotalValue();
  }

  private get valueOfGoods(): number {
    const { fiscalItems } = this.app.cartService.cart;
    return fiscalItems.reduce((sum, { totalValue }) => MathUtils.add(sum, totalValue), 0);
  }
}
