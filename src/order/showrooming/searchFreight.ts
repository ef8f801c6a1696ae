import type { App } from "../../app";
import { formatZipCode } from "../../foundation/documents";
import type { Visit } from "../../shell/Visit";
import type { FreightItem, FreightQuote } from "../FreightService";

/** Two texts for the operator: while the search runs, and when there is no way of delivery. */
type Words = [waiting: string, noWay: string];

export interface FreightSearch {
  orderValue: number;
  items: FreightItem[];
  pickup: Words;
  /** Gets the postal code with its hyphen. */
  delivery(zipCode: string): Words;
  onNoWay(reason: string): void;
}

/**
 * Searches deliveries to the address of the sale, or stores for a pickup, as the customer has chosen. Returns
 * undefined, after telling the operator, when that fails or there is no way.
 */
export async function searchFreight(
  { alertService, busy, cartService, freightService }: App,
  visit: Visit,
  { delivery, items, onNoWay, orderValue, pickup }: FreightSearch,
): Promise<FreightQuote[] | undefined> {
  const { deliveryAddress, showroomingInfo } = cartService.cart;
  const { zipCode = "" } = deliveryAddress;
  const isPickup = showroomingInfo.searchOption === "pickup_in_store";
  const [waiting, noWay] = isPickup ? pickup : delivery(formatZipCode(zipCode));
  const search = isPickup
    ? freightService.searchItemListByStore(orderValue, items)
    : freightService.searchItemListByZipcode(zipCode, orderValue, items);
  try {
    const quotes = await visit.here(busy.during(waiting, search));
    const groups = quotes.flatMap((quote) => quote.groups?.[0] ?? []);
    if (isPickup) for (const group of groups) group.shipments = [];
    if (groups.some(({ pickups, shipments }) => pickups?.length || shipments?.length)) return quotes;
    onNoWay(noWay);
  } catch (failure) {
    alertService.restError(failure, "Erro ao consultar opções de entrega!");
  }
  return undefined;
}
