import type { App } from "../app";
import type { StoreInfo } from "../catalog/ProductService";
import type { CustomerAddress } from "../customer/CartCustomer";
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
  quoteId: string;
  groups?: { groupId: string; pickups?: Pickup[]; shipments?: Shipment[] }[] | null;
}

export interface Shipment {
  id: string;
  /** Its name. */
  method?: string | null;
  /** Reais; 0 is free. */
  price: number;
  /** Days; nothing where nobody knows. */
  time?: number | null;
}

export interface Pickup {
  id: string;
  time?: number | null;
  store?: Pick<StoreInfo, "name" | "address">;
}

/** In the order in which the operator reads what is missing. */
const neededOfAddress: [field: keyof CustomerAddress, missing: string][] = [
  ["zipCode", "CEP não informado!"],
  ["addressName", "Logradouro não informado!"],
  ["addressNumber", "Número não informado!"],
  ["neighborhood", "Bairro não informado!"],
  ["city", "Cidade não informada!"],
  ["state", "Estado não informado!"],
];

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

  /** What an address lacks to be delivered to, in words for the operator; nothing when it is whole. */
  validateDeliveryAddress(address: CustomerAddress | undefined): string | undefined {
    if (!address) return "Endereço não informado!";
    return neededOfAddress.find(([field]) => !address[field])?.[1];
  }

  /** Shipments without a price are no offer. */
  private async search(by: string, order: object, items: FreightItem[]): Promise<FreightQuote[]> {
    const { httpService, configService } = this.app;
    const { companyNumber, storeNumber } = configService.config;
    const groups = [{ groupId: "group01", items }];
    const request = { companyNumber, storeNumber, ...order, groups };
    const path = `/v1/freight/search/${by}/list`;
    const quotes = (await httpService.post<FreightQuote[] | null>(path, request, { needs: [] })) || [];
    for (const group of quotes.flatMap(({ groups }) => groups ?? []))
      group.shipments = withAmount(group.shipments, "price");
    return quotes;
  }
}
