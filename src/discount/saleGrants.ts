import type { CartDiscount } from "../cart/CartDiscount";
import type { CartService } from "../cart/CartService";
import type { SaleCart } from "../cart/SaleCart";
import { MathUtils } from "../foundation/MathUtils";

/** Notes what the discount was given for. Call it when somebody gives one on the whole sale. */
export function noteGrant(cart: SaleCart, discount: CartDiscount): void {
  const { type, value } = discount;
  discount._grant = { type, value, goods: valueOfGoods(cart) };
}

/**
 * Adapts the discounts that somebody gave on the whole sale. With fewer goods they fall in proportion, with the last one they
 * go; they never rise above what was given. Those of an order stay as they are.
 */
export function followGoods(cartService: CartService): void {
  const { cart } = cartService;
  if (!cart.discounts.some(({ _grant }) => _grant)) return;
  const left = valueOfGoods(cart);
  for (const discount of cart.discounts) {
    const { _grant: grant } = discount;
    if (grant && grant.type !== "PERCENT")
      discount.value = MathUtils.round(grant.value * Math.min(1, left / grant.goods));
  }
  cart.discounts = cart.discounts.filter(({ _grant }) => left || !_grant);
  cartService.updateCartTotalValue();
}

/** The value of the products before all discounts. */
function valueOfGoods({ fiscalItems }: SaleCart): number {
  return fiscalItems.reduce((sum, { totalValue }) => MathUtils.add(sum, totalValue), 0);
}
