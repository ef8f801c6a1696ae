import type { SaleInfo } from "../../catalog/SaleInfo";
import type { CartService } from "../CartService";
import type { EngineCoupon, SaleCart } from "../SaleCart";

/** Tells the promotion engine which sale a request belongs to. */
export function getSessionData(this: CartService, status = "total", newSession = true) {
  const { storeNumber, terminalNumber } = this.app.configService.config;
  return { storeNumber, terminalNumber, status, messageId: this.cart.nsu, newSession };
}

/**
 * What the engine offers for the sale and, beside its lines, these products. Asked only while the engine is on. There
 * is none yet: it joins here.
 */
export async function processRulesDiscounts(
  this: CartService,
  _products: SaleInfo[],
): Promise<{ suggestions?: { descriptor: string }[] }> {
  return {};
}

/** A coupon takes the place of an earlier one with the same barcode. */
export function addCoupon(this: CartService, coupon: EngineCoupon): void {
  if (!coupon.barcode) return;
  this.removeCoupon(coupon.barcode);
  this.cart.coupons.push(coupon);
}

export function removeCoupon(this: CartService, barcode: string): void {
  if (!barcode) return;
  this.cart.coupons = this.cart.coupons.filter((coupon) => coupon.barcode && coupon.barcode !== barcode);
}

export function setSuggestions(this: CartService, answer: Pick<SaleCart, "suggestions">): void {
  this.cart.suggestions = answer.suggestions;
}

export function setGiftBenefits(this: CartService, answer: Pick<SaleCart, "giftBenefits">): void {
  this.cart.giftBenefits = answer.giftBenefits;
}
