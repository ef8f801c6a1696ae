import type { InventoryReservation } from "../../catalog/SaleInfo";
import type { CartService } from "../CartService";

/** The stock reservations that were made for this sale. Those of a loaded order are not among them. */
export function getSaleInventories(this: CartService): InventoryReservation[] {
  const { app, scannedItems } = this;
  return scannedItems.flatMap((line) => (app.heldStock.holds(line) && line.inventory) || []);
}

export function hasSaleInventories(this: CartService): boolean {
  return this.getSaleInventories().length > 0;
}

/** Writes the sale's new number into its reservations. */
export function nameInventories(this: CartService): void {
  for (const { origin } of this.getSaleInventories()) if (origin) origin.id = this.cart.nsu;
}
