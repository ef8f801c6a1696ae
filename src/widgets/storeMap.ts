import type { StoreInfo } from "../catalog/ProductService";

/** The web map that shows a place, and the key for it. */
const endpoint = import.meta.env.VITE_MAP_ADDRESS ?? "https://www.google.com/maps/embed/v1/place";
const key = import.meta.env.VITE_MAP_KEY ?? "";

/**
 * The address of a map for an embedded frame. It shows the store, or the whole country when the store's address is
 * unknown.
 */
export function storeMapAddrress({ address }: Pick<StoreInfo, "address">): string {
  const place = address ? ["zoom=15", `q=${placeOf(address)}`] : ["zoom=3", "q=Brasil"];
  return `${endpoint}?${[`key=${encodeURIComponent(key)}`, "language=pt", "region=BR", ...place].join("&")}`;
}

function placeOf(address: NonNullable<StoreInfo["address"]>): string {
  const { streetAddress, streetNumber, neighborhood, postalCode, city, state } = address;
  // The street is the part before the first comma, or after a comma at the very beginning.
  const [street = ""] = /^,?[^,]*/.exec(streetAddress ?? "") ?? [];
  const rest = [streetNumber, neighborhood, `${postalCode ?? ""}`.replace(/\D/g, ""), city, state].filter(
    Boolean,
  );
  return [street, ...rest].map((part) => encodeURIComponent(`${part}`).replace(/(%20)+/g, "+")).join(",");
}
