import type { App } from "../app";
import type { Digits } from "../foundation/BaseConfig";
import type { CallOptions, HttpResponse } from "../foundation/HttpService";
import { readFound } from "./readSale";
import type { ReturnReason, ReturnRequest, ReturnResult, Transaction } from "./Transaction";
import type { TransactionSearch } from "./TransactionSearchService";

export interface ReasonSearch {
  companyNumber?: Digits;
  storeNumber?: Digits;
  operationType?: string;
}

/** Registers returned goods at the store's provider for returns. */
export class TransactionReturnService {
  constructor(private readonly app: App) {}

  async search(request: TransactionSearch): Promise<{ transaction?: Transaction }> {
    return readFound(
      await this.app.httpService.post("/v1/returns/search-transaction", request, this.options),
    );
  }

  searchReasons(request?: ReasonSearch): Promise<HttpResponse<{ reasons?: ReturnReason[] }>> {
    return this.app.httpService.get("/v1/returns/reasons", request, {
      ...this.options,
      returnResponse: true,
    });
  }

  /** Registers a return, which is final at once. Sends the request only once: a second one would be another return. */
  return(request: ReturnRequest): Promise<ReturnResult> {
    return this.app.httpService.post("/v1/returns/return", request, { ...this.options, once: true });
  }

  /** Registers several returns, which share one document. */
  bacthReturn(batch: { returnRequests: ReturnRequest[] }): Promise<ReturnResult> {
    return this.app.httpService.post("/v1/returns/batch-return", batch, { ...this.options, once: true });
  }

  /** Fails with status 403 when a supervisor has to allow it. */
  async validateReturnRequest(request: ReturnRequest): Promise<void> {
    await this.app.httpService.put("/v1/returns/validate-return", request, this.options);
  }

  private get options(): CallOptions<object> {
    const { return_service_provider } = this.app.configService.config.business;
    return { provider: return_service_provider || undefined, needs: [] };
  }
}
