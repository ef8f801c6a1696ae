import type { App } from "../app";
import type { Person, TransactionItem, TransactionKey } from "./Transaction";

export interface EpcLinkageRequest {
  transactionKey: TransactionKey;
  /** The sale that the items belong to. */
  sourceTransactionKey: TransactionKey;
  /** The items with their tags. */
  fiscalItems: TransactionItem[];
  operator: Person;
  authorizer: Person;
  operation: "EXCHANGE" | "EPC_DEACTIVATION";
}

/** Tells the back office which tags the items of a sale have. */
export class RFIDTransactionService {
  constructor(private readonly app: App) {}

  async itemLinkage(request: EpcLinkageRequest): Promise<void> {
    await this.app.httpService.post("/v1/transaction/rfid/linkage", request, { needs: [] });
  }
}
