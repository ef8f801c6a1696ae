import type { App } from "../app";

/** What a postal code stands for; the back office leaves out what it does not know. */
export interface FoundAddress {
  address?: string;
  district?: string;
  city?: string;
  /** Of the national statistics office. */
  cityCode?: string;
  state?: string;
}

export interface CouponSearchAnswer {
  /** Discounts for the whole sale; `end` is a date and time. */
  result?: { couponCode: string; value: number; valueType?: string; end: string }[];
  /** Coupons that the promotion engine takes into account. */
  coupons?: { barcode?: string }[];
}

export function getAddress({ httpService, configService }: App, zipcode: string): Promise<FoundAddress> {
  const provider = configService.config.business.address_service_provider;
  return httpService.get("/v1/address/search", { zipcode }, { provider, needs: [] });
}

export function searchCoupon(
  { httpService }: App,
  request: { cpf: string | undefined; couponCode: string; sessionData: object },
): Promise<CouponSearchAnswer | undefined> {
  return httpService.post("/v1/discountcoupon/search/", request, { needs: [] });
}
