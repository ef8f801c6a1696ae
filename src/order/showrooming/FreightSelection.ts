import type { App } from "../../app";
import { formatDay } from "../../foundation/days";
import type { FreightQuote, Pickup } from "../FreightService";
import type { ChosenFreight } from "../newOrder";

/** One way for all products of the sale that don't leave with the customer, as the operator reads and chooses it. */
export interface FreightSelection extends ChosenFreight {
  description: string;
  /** Reais; 0 is free. Pickup costs nothing. */
  price?: number;
  /** Where they are picked up. */
  storeName?: string | undefined;
  /** Days. */
  time?: number | null | undefined;
}

export interface PickupOffer extends FreightSelection {
  store: NonNullable<Pickup["store"]>;
  showsMap?: boolean;
}

/** Of several quotes with shipments the first one counts. */
export function shipmentsOf(quotes: FreightQuote[]): FreightSelection[] {
  const quote = quotes.find(({ groups }) => groups?.[0]?.shipments?.length);
  return (quote?.groups ?? []).flatMap(({ groupId, shipments = [] }) =>
    shipments.map(({ id, method, price, time }) => ({
      type: "SHIPMENT",
      description: method ?? "",
      price,
      time,
      id,
      groupId,
      quoteId: quote?.quoteId ?? "",
    })),
  );
}

export function pickupsOf(quotes: FreightQuote[]): PickupOffer[] {
  return quotes.flatMap(({ groups, quoteId }) =>
    (groups ?? []).flatMap(({ groupId, pickups }) =>
      (pickups ?? []).map(({ id, store, time }) => ({
        type: "PICKUP" as const,
        description: "Retirada na Loja",
        storeName: store?.name,
        store: store ?? {},
        time,
        id,
        groupId,
        quoteId,
      })),
    ),
  );
}

/** When the products are there, in the store's own words. Nothing where these need a time that nobody knows. */
export function getFreightMessage(
  { configService, platform }: App,
  { time, type }: Pick<FreightSelection, "time" | "type">,
): string {
  const { showrooming_freight_labels: labels } = configService.config.business;
  const date = platform.clock.now();
  date.setDate(date.getDate() + Number(time));
  const label = labels[type] ?? labels.DEFAULT ?? "";
  // biome-ignore-start lint/suspicious/noTemplateCurlyInString: the markers are part of the label
  if (time == null && label.includes("${FREIGHT_")) return "";
  return label
    .replace("${FREIGHT_DAYS}", `${time}`)
    .replace("${FREIGHT_DATE}", () => formatDay(date))
    .replace("\\n", "\n");
  // biome-ignore-end lint/suspicious/noTemplateCurlyInString: the markers are part of the label
}
