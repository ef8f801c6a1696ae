import type { CartDiscount } from "../cart/CartDiscount";
import type { CartService } from "../cart/CartService";
import type { SaleCart } from "../cart/SaleCart";
import { MathUtils } from "../foundation/MathUtils";

/** The key of what somebody gave on the whole sale, with the value of the goods at that moment. JSON leaves it out. */
const GRANT = Symbol("grant");

interface GrantedDiscount extends CartDiscount {
  [GRANT]?: Pick<CartDiscount, "type" | "value"> & { goods: number };
}

/** Notes what the discount was given for. Call it when somebody gives one on the whole sale. */
export function noteGrant(cart: SaleCart, discount: GrantedDiscount): void {
  const { type, value } = discount;
  discount[GRANT] = { type, value, goods: valueOfGoods(cart) };
}

/**
 * Adapts the discounts that somebody gave on the whole sale. With fewer goods they fall in proportion, with the last one they
 * go; they never rise above what was given. Those of an order stay as they are.
 */
export function followGoods(cartService: CartService): void {
  const { cart } = cartService;
  const discounts: GrantedDiscount[] = cart.discounts;
  if (!discounts.some((each) => each[GRANT])) return;
  const left = valueOfGoods(cart);
  for (const discount of discounts) {
    const grant = discount[GRANT];
    if (grant && grant.type !== "PERCENT")
      discount.value = MathUtils.round(grant.value * Math.min(1, left / grant.goods));
  }
  cart.discounts = discounts.filter((each) => left || !each[GRANT]);
  cartService.updateCartTotalValue();
}

/** The value of the products before all discounts. */
function valueOfGoods({ fiscalItems }: SaleCart): number {
  return fiscalItems.reduce((sum, { totalValue }) => MathUtils.add(sum, totalValue), 0);
}
