import type { App } from "../app";

/** A product to be delivered or picked up. */
export interface FreightItem {
  sku: string;
  quantity: number;
  /** Reais, for one unit. */
  price: number;
  weight?: number | undefined;
}

/** What one carrier or store offers, for all products together. */
export interface FreightQuote {
  groups?: { pickups?: unknown[]; shipments?: unknown[] }[];
}

/** How products get to customers who don't take them along, and what that costs. */
export class FreightService {
  constructor(private readonly app: App) {}

  /** Delivery to this postal code. */
  searchItemListByZipcode(
    zipCode: string,
    orderValue: number,
    items: FreightItem[],
  ): Promise<FreightQuote[]> {
    return this.search("zipcode", { destinationZipcode: zipCode, orderValue }, items);
  }

  /** Pickup in the stores around this one. */
  searchItemListByStore(orderValue: number, items: FreightItem[]): Promise<FreightQuote[]> {
    return this.search("store", { orderValue }, items);
  }

  private search(by: string, order: object, items: FreightItem[]): Promise<FreightQuote[]> {
    const { httpService, configService } = this.app;
    const { companyNumber, storeNumber } = configService.config;
    const groups = [{ groupId: "group01", items }];
    const request = { companyNumber, storeNumber, ...order, groups };
    return httpService.post(`/v1/freight/search/${by}/list`, request, { needs: [] });
  }
}
