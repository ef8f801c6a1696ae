import type { App } from "../app";
import type { BillSearchData } from "./Bill";
import { openList } from "./openBills";

/** Asks whether the customer pays his instalments or his card statement, when he has both. */
export class BillingPaymentTypeFilterCtrl {
  constructor(
    readonly app: App,
    _visit: unknown,
    private readonly params: { searchData: BillSearchData },
  ) {}

  creditBookRead(): Promise<void> {
    return openList(this.app, this.params.searchData, "CREDIT_BOOK");
  }
  cardStatementdRead(): Promise<void> {
    return openList(this.app, this.params.searchData, "CARD_STATEMENT");
  }
}
