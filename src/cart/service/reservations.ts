import type { InventoryReservation } from "../../catalog/SaleInfo";
import type { CartService } from "../CartService";

/** The stock that was reserved for this sale, line by line. What an order reserved stays with the order. */
export function getSaleReservations({ cart, scannedItems }: CartService): InventoryReservation[] {
  const same = (a: unknown, b: unknown) => String(a) === String(b);
  return scannedItems
    .flatMap(({ inventory }) => inventory ?? [])
    .filter(
      ({ origin }) =>
        origin?.type === "SALE" &&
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
