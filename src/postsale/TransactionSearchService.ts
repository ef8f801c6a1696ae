import type { App } from "../app";
import type { StoreTransactionKey, Transaction, TransactionKey, TransactionProvider } from "./Transaction";

/** One sale by its key. */
export interface TransactionSearch {
  transactionKey: TransactionKey | StoreTransactionKey;
  provider: TransactionProvider;
}

/** Those of a customer, or those that have one of these tags. */
export type TransactionListSearch =
  | { customer: { document: string }; provider: TransactionProvider; daysToSearch?: number | undefined }
  | { epcTags: string[] };

/** Going through all sales takes its time. */
const LIST_LIMIT = 240_000;

/** Finds finished sales. */
export class TransactionSearchService {
  constructor(private readonly app: App) {}

  search(request: TransactionSearch): Promise<{ transaction?: Transaction }> {
    return this.app.httpService.post("/v1/transaction/search", request, { needs: [] });
  }

  list(request: TransactionListSearch): Promise<{ transactions?: Transaction[] }> {
    const timeout = Math.max(LIST_LIMIT, this.app.fields.defaultRequestTimeoutInMillis);
    return this.app.httpService.post("/v1/transaction/search/list", request, { needs: [], timeout });
  }
}
