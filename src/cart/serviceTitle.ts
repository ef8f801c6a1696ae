import type { ServiceItem } from "./SaleCart";

const titles: Record<string, string> = {
  GIFT_CARD_RELOAD: "Cartão Presente",
  VIRTUAL_GIFT_CARD_RELOAD: "Cartão Presente Virtual",
};

/** The name of a service, as operators and customers read it. */
export function serviceTitle({ operationType }: ServiceItem): string {
  return titles[operationType] ?? "Recarga Digital";
}
