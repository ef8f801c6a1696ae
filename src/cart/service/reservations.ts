import type { InventoryReservation } from "../../catalog/SaleInfo";
import type { CartService } from "../CartService";

/** The reservations that were made for this sale, line by line. Those of a loaded order belong to the order. */
export function getSaleInventories(this: CartService): InventoryReservation[] {
  const { app, scannedItems } = this;
  return scannedItems.flatMap((line) => (app.heldStock.holds(line) && line.inventory) || []);
}

export function hasSaleInventories(this: CartService): boolean {
  return this.getSaleInventories().length > 0;
}

/** Writes the new number of the sale into its reservations. */
export function nameInventories(this: CartService): void {
  for (const { origin } of this.getSaleInventories()) if (origin) origin.id = this.cart.nsu;
}
