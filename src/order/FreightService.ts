import type { App } from "../app";
import { withAmount } from "../foundation/values";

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
  groups?: { pickups?: unknown[]; shipments?: Shipment[] }[];
}

export interface Shipment {
  /** Reais; 0 is free. */
  price: number;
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

  /** Shipments without a price are no offer. */
  private async search(by: string, order: object, items: FreightItem[]): Promise<FreightQuote[]> {
    const { httpService, configService } = this.app;
    const { companyNumber, storeNumber } = configService.config;
    const groups = [{ groupId: "group01", items }];
    const request = { companyNumber, storeNumber, ...order, groups };
    const quotes = await httpService.post<FreightQuote[]>(`/v1/freight/search/${by}/list`, request, {
      needs: [],
    });
    for (const group of quotes.flatMap(({ groups }) => groups ?? []))
      group.shipments = withAmount(group.shipments, "price");
    return quotes;
  }
}
