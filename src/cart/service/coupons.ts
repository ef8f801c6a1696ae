import type { CartService } from "../CartService";
import type { EngineCoupon } from "../SaleCart";

/** The data by which the promotion engine knows to which sale a request belongs. */
export function getSessionData(this: CartService, status = "total", newSession = true) {
  const { storeNumber, terminalNumber } = this.app.configService.config;
  return { storeNumber, terminalNumber, status, messageId: this.cart.nsu, newSession };
}

/** Adds a coupon, in place of an earlier one with the same barcode. */
export function addCoupon(this: CartService, coupon: EngineCoupon): void {
  if (!coupon.barcode) return;
  this.removeCoupon(coupon.barcode);
  this.cart.coupons.push(coupon);
}

export function removeCoupon(this: CartService, barcode: string): void {
  if (!barcode) return;
  this.cart.coupons = this.cart.coupons.filter((coupon) => coupon.barcode && coupon.barcode !== barcode);
}
