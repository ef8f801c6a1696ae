import { groupsOf } from "../../catalog/HeldStock";
import type { InventoryReservation } from "../../catalog/SaleInfo";
import type { CartService } from "../CartService";

/**
 * The stock that was reserved for this sale, line by line. What an order reserved stays with the order, though its sale may
 * have had this number on another day.
 */
export function getSaleReservations({ cart, scannedItems }: CartService): InventoryReservation[] {
  const same = (a: unknown, b: unknown) => String(a) === String(b);
  const orders = cart.currentOrder ? [cart.currentOrder] : (cart.mergedOrders ?? []);
  const ordered = groupsOf(orders.flatMap(({ fiscalItems }) => fiscalItems));
  return scannedItems
    .flatMap(({ inventory }) => inventory ?? [])
    .filter(
      ({ groupId, origin }) =>
        origin?.type === "SALE" &&
        !ordered.includes(groupId) &&
        same(origin.id, cart.nsu) &&
        same(origin.companyNumber, cart.companyNumber) &&
        same(origin.storeNumber, cart.storeNumber) &&
        same(origin.terminalNumber, cart.terminalNumber),
    );
}

export function hasSaleInventories(this: CartService): boolean {
  return getSaleReservations(this).length > 0;
}

/** One reservation for each group and provider: that is how they are released. */
export function getSaleInventories(this: CartService): InventoryReservation[] {
  const groups = getSaleReservations(this).map(
    (reservation) => [`${reservation.groupId}:${reservation.provider}`, reservation] as const,
  );
  return [...new Map(groups).values()];
}
