import type { StoreInfo } from "../catalog/ProductService";

/** The web map that shows one place, and the key under which it answers. */
const endpoint = import.meta.env.VITE_MAP_ADDRESS ?? "https://www.google.com/maps/embed/v1/place";
const key = import.meta.env.VITE_MAP_KEY ?? "";

/** The address of a map for an embedded frame: of the store, or of the country when nobody knows where it is. */
export function storeMapAddrress({ address }: Pick<StoreInfo, "address">): string {
  const place = address ? ["zoom=15", `q=${placeOf(address)}`] : ["zoom=3", "q=Brasil"];
  return `${endpoint}?${[`key=${encodeURIComponent(key)}`, "language=pt", "region=BR", ...place].join("&")}`;
}

function placeOf(address: NonNullable<StoreInfo["address"]>): string {
  const { streetAddress, streetNumber, neighborhood, postalCode, city, state } = address;
  // What stands behind a comma is no street, unless nothing stands before it.
  const [street = ""] = /^,?[^,]*/.exec(streetAddress ?? "") ?? [];
  const rest = [streetNumber, neighborhood, postalCode?.replace(/\D/g, ""), city, state].filter(Boolean);
  return [street, ...rest].map((part) => encodeURIComponent(`${part}`).replace(/(%20)+/g, "+")).join(",");
}
