import type { InventoryReservation } from "../../catalog/SaleInfo";
import type { CartService } from "../CartService";

/** The stock that is reserved for this sale, line by line. What an order reserved stays with the order. */
export function getSaleInventories(this: CartService): InventoryReservation[] {
  const { app, scannedItems } = this;
  return scannedItems.flatMap((line) => (app.heldStock.holds(line) && line.inventory) || []);
}

export function hasSaleInventories(this: CartService): boolean {
  return this.getSaleInventories().length > 0;
}

/** The sale has another number by now: its stock is still reserved for it. */
export function nameInventories(this: CartService): void {
  for (const { origin } of this.getSaleInventories()) if (origin) origin.id = this.cart.nsu;
}
