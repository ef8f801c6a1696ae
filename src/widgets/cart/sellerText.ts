import type { Seller } from "../../cart/SaleCart";

/** The seller's login, with his name if it is known. */
export function sellerText({ login, name }: Seller): string {
  return [login, name?.toUpperCase().slice(0, 27)].filter(Boolean).join(" - ");
}
