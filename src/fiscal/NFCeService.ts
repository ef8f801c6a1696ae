import type { App } from "../app";
import type { SaleCart, ServiceItem } from "../cart/SaleCart";
import { APP_NAME } from "../foundation/AppFields";
import type { Digits } from "../foundation/BaseConfig";
import type { PrintableAnswer } from "./receipts";

/** A paid sale, as the back office takes it. What is absent does not travel. */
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

/** How goods that are not taken along reach the customer. */
export interface FreightInfo {
  quoteId: string;
  freightQuotes: [{ groupId: string; id: string; type: "SHIPMENT" | "PICKUP" }];
}

export interface SalesIntegrationResult extends PrintableAnswer {
  /** Of an authorisation alone. */
  nfceResponse?: NfceResponse;
  /** The back office itself mails the receipts to the customer. */
  isAutoEmailEnable?: boolean;
}

/** The answer of the fiscal authority, or of the device that stands for it. */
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

/** Services that a customer buys, and how he has paid. */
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
  /** When it was paid: sales have the same numbers on other days. */
  date: string | undefined;
}

/** By which the back office finds a finished sale. */
export interface TransactionKey {
  storeInfo: { companyNumber: Digits; storeNumber: Digits };
  nsu: number;
  terminal: Digits;
}

/** The fiscal side of sales at the back office. */
export class NFCeService {
  constructor(private readonly app: App) {}

  /** Fails when the back office is not there. */
  async status(): Promise<void> {
    await this.app.httpService.get("/status");
  }

  /** Has the sale's fiscal document authorised. */
  auth(request: SalesIntegrationRequest): Promise<SalesIntegrationResult> {
    return this.app.httpService.post("/v1/salesintegration/auth", request, { needs: [] });
  }

  /** Registers the sale without a fiscal document of its own. */
  integrate(request: SalesIntegrationRequest): Promise<SalesIntegrationResult> {
    return this.app.httpService.post("/v1/salesintegration/integrate", request, { needs: [] });
  }

  /** The sale counts. */
  async confirm(transactionKey: TransactionKey): Promise<void> {
    await this.app.httpService.post("/v1/salesintegration/confirm", { transactionKey }, { needs: [] });
  }

  /** The sale doesn't count. */
  async cancel(request: object): Promise<void> {
    await this.app.httpService.post("/v1/salesintegration/cancel", request);
  }

  /** Registers a sale of services, which counts at once. */
  confirmServiceIntegration(serviceOperation: ServiceOperation): Promise<PrintableAnswer> {
    const { configService, fields, httpService } = this.app;
    const appInfo = { name: APP_NAME, version: fields.appVersion };
    const tefProvider = configService.config.tefserver.provider;
    const request = { serviceOperation, appInfo, tefProvider };
    return httpService.post("/v1/services-integration/confirm", request, { needs: [] });
  }

  /** Gives back all services of a sale, which were authorised one by one. */
  async undoServiceIntegration(serviceOperation: object): Promise<void> {
    await this.app.httpService.post("/v1/services-integration/undo", { serviceOperation });
  }

  async undoServiceAuthorization(nsu: number, serviceItem: ServiceItem): Promise<void> {
    const { companyNumber, storeNumber, terminalNumber } = this.app.configService.config;
    await this.app.httpService.post("/v1/services-integration/undo-authorization", {
      companyNumber,
      storeNumber,
      terminalNumber,
      nsu,
      serviceItem,
    });
  }
}
