import type { App } from "../app";
import { MathUtils } from "../foundation/MathUtils";

/** Gives an employee his part of the products' price after their own discounts, rounded down to cents. Updates the total. */
export function applyEmployeeDiscount({ cartService }: App): void {
  const { customer, fiscalItems, orderRetrieved } = cartService.cart;
  const percentage = customer?.employeeDiscountPercentage ?? 0;
  if (percentage > 0 && !orderRetrieved) {
    const base = fiscalItems.reduce((sum, line) => MathUtils.add(sum, line.processedUnitValue()), 0);
    const value = Math.floor(MathUtils.multiply(base, percentage)) / 100;
    cartService.removeDiscountBySource("EMPLOYEE");
    cartService.addDiscount({ source: "EMPLOYEE", factor: percentage, value });
  }
  cartService.updateCartTotalValue();
}
