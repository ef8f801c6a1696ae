import type { App } from "../app";
import type { SaleCart, ServiceItem } from "../cart/SaleCart";
import type { Digits } from "../foundation/BaseConfig";
import type { PrintableAnswer } from "./receipts";

/** A paid sale in the form that the back office expects. Undefined fields are not sent. */
export interface SalesIntegrationRequest {
  /** A copy of the cart. */
  sale: SaleCart;
  appInfo: { name: string; version: string };
  inventoryInfo: null;
  orderInfo?: object | undefined;
  freightInfo?: FreightInfo | undefined;
  order?: unknown;
  mergedOrders?: unknown[] | undefined;
  params: object | undefined;
}

/** How goods reach a customer who doesn't take them along. */
export interface FreightInfo {
  quoteId: string;
  freightQuotes: [{ groupId: string; id: string; type: "SHIPMENT" | "PICKUP" }];
}

export interface SalesIntegrationResult extends PrintableAnswer {
  /** Only in the answer to an authorisation. */
  nfceResponse?: NfceResponse;
  /** Whether the back office itself mails the receipts to the customer. */
  isAutoEmailEnable?: boolean;
}

/** The answer of the fiscal authority, or of the device that replaces it. */
export interface NfceResponse {
  cStat?: Digits;
  codSat?: Digits;
  xMotivo?: string;
  /** The key of the document. */
  chNFe?: string;
  ultimaNota?: Digits;
  /** The printable document, a PDF in Base64. */
  danfe?: string;
  nProt?: string;
  xUrlDanfe?: string;
  numeroNotaAutorizada?: Digits;
  dhRetorno?: string;
}

/** The services that a customer buys, with his payments. */
export interface ServiceOperation
  extends Pick<
    SaleCart,
    | "companyNumber"
    | "storeNumber"
    | "terminalNumber"
    | "operatorCode"
    | "nsu"
    | "serviceItems"
    | "totalValue"
    | "customer"
    | "insuranceData"
  > {
  payments: object[];
  /** When the services were paid. It tells sales apart, because their numbers come again on other days. */
  date: string | undefined;
}

export type ServiceKey = Pick<SaleCart, "companyNumber" | "storeNumber" | "terminalNumber" | "nsu">;

/** Identifies a finished sale at the back office. */
export interface TransactionKey {
  storeInfo: { companyNumber: Digits; storeNumber: Digits };
  nsu: number;
  terminal: Digits;
}

/** Registers sales and their fiscal documents at the back office. */
export class NFCeService {
  constructor(private readonly app: App) {}

  /** Fails when the back office can't be reached. */
  async status(): Promise<void> {
    await this.app.httpService.get("/status");
  }

  /** Asks for the authorisation of the sale's fiscal document. */
  auth(request: SalesIntegrationRequest): Promise<SalesIntegrationResult> {
    return this.app.httpService.post("/v1/salesintegration/auth", request, { needs: [] });
  }

  /** Registers the sale without a fiscal document of its own. */
  integrate(request: SalesIntegrationRequest): Promise<SalesIntegrationResult> {
    return this.app.httpService.post("/v1/salesintegration/integrate", request, { needs: [] });
  }

  async confirm(transactionKey: TransactionKey): Promise<void> {
    await this.app.httpService.post("/v1/salesintegration/confirm", { transactionKey }, { needs: [] });
  }

  async cancel(request: object): Promise<void> {
    await this.app.httpService.post("/v1/salesintegration/cancel", request);
  }

  /** Registers a sale of services, which counts at once. */
  confirmServiceIntegration(serviceOperation: ServiceOperation): Promise<PrintableAnswer> {
    const { configService, fields, httpService } = this.app;
    const tefProvider = configService.config.tefserver.provider;
    const request = { serviceOperation, appInfo: fields.appInfo, tefProvider };
    return httpService.post("/v1/services-integration/confirm", request, { needs: [] });
  }

  /** Undoes all services of a sale, which were authorised one by one. */
  async undoServiceIntegration(serviceOperation: object): Promise<void> {
    await this.app.httpService.post("/v1/services-integration/undo", { serviceOperation });
  }

  /** The key names the sale in which the service was asked for. */
  async undoServiceAuthorization(key: ServiceKey, serviceItem: ServiceItem): Promise<void> {
    const request = { ...key, serviceItem };
    await this.app.httpService.post("/v1/services-integration/undo-authorization", request);
  }
}
