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

/** The offer of one carrier or store, for all products together. */
export interface FreightQuote {
  quoteId: string;
  groups?: { groupId: string; pickups?: Pickup[]; shipments?: Shipment[] }[] | null;
}

export interface Shipment {
  id: string;
  /** The name of this kind of shipment. */
  method?: string | null;
  /** In reais. 0 means free. */
  price: number;
  /** In days. Missing when the time is not known. */
  time?: number | null;
}

export interface Pickup {
  id: string;
  time?: number | null;
  store?: Pick<StoreInfo, "name" | "address">;
}

/** The required fields, in the order in which the operator is told that they are missing. */
const neededOfAddress: [field: keyof CustomerAddress, missing: string][] = [
  ["zipCode", "CEP não informado!"],
  ["addressName", "Logradouro não informado!"],
  ["addressNumber", "Número não informado!"],
  ["neighborhood", "Bairro não informado!"],
  ["city", "Cidade não informada!"],
  ["state", "Estado não informado!"],
];

/** Finds out how products can be delivered or picked up, and the price. */
export class FreightService {
  constructor(private readonly app: App) {}

  /** Searches deliveries to this postal code. */
  searchItemListByZipcode(
    zipCode: string,
    orderValue: number,
    items: FreightItem[],
  ): Promise<FreightQuote[]> {
    return this.search("zipcode", { destinationZipcode: zipCode, orderValue }, items);
  }

  /** Searches nearby stores where the products can be picked up. */
  searchItemListByStore(orderValue: number, items: FreightItem[]): Promise<FreightQuote[]> {
    return this.search("store", { orderValue }, items);
  }

  /** Names the first part that a delivery address lacks, as text for the operator. Returns undefined when it is complete. */
  validateDeliveryAddress(address: CustomerAddress | undefined): string | undefined {
    if (!address) return "Endereço não informado!";
    return neededOfAddress.find(([field]) => !address[field])?.[1];
  }

  /** Asks for quotes, and leaves out shipments without a price. */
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
