import type { App } from "../app";
import { readFound, readSale } from "./readSale";
import type { StoreTransactionKey, Transaction, TransactionKey, TransactionProvider } from "./Transaction";

/** A search for one sale by its key. */
export interface TransactionSearch {
  transactionKey: TransactionKey | StoreTransactionKey;
  provider: TransactionProvider;
}

/** A search for the sales of a customer, or for those with one of these tags. */
type TransactionListSearch =
  | { customer: { document: string }; provider: TransactionProvider; daysToSearch?: number | undefined }
  | { epcTags: string[] };

/** In milliseconds. A search through all sales takes long. */
const LIST_LIMIT = 240_000;

/** Finds finished sales. */
export class TransactionSearchService {
  constructor(private readonly app: App) {}

  async search(request: TransactionSearch): Promise<{ transaction?: Transaction }> {
    const { httpService } = this.app;
    const found = readFound(await httpService.post("/v1/transaction/search", request, { needs: [] }));
    return found.transaction ? { transaction: { ...found.transaction, foundBy: request } } : found;
  }

  /** Finds several sales. Leaves out those that can't be read. */
  async list(request: TransactionListSearch): Promise<{ transactions?: Transaction[] }> {
    const { fields, httpService, logService } = this.app;
    const timeout = Math.max(LIST_LIMIT, fields.defaultRequestTimeoutInMillis);
    const found = await httpService.post<{ transactions?: Transaction[] | null } | null>(
      "/v1/transaction/search/list",
      request,
      { needs: [], timeout },
    );
    const foundBy = "provider" in request ? { provider: request.provider } : {};
    const read = (sale: Transaction) => {
      try {
        return { ...readSale(sale), foundBy };
      } catch (failure) {
        logService.error(failure);
        return [];
      }
    };
    return { transactions: (found?.transactions ?? []).flatMap(read) };
  }
}
