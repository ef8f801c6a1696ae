import type { FlowScreen } from "../../shell/states";
import type { ReasonSearch } from "../TransactionReturnService";
import { ExchangeTransactionProductListCtrl } from "./ExchangeTransactionProductListCtrl";

/** The same where nobody has to allow exchanges. */
export class ExchangeTransactionProductListCtrlV3 extends ExchangeTransactionProductListCtrl {
  /** Those that are asked for on the way. */
  protected override get authorizations() {
    return {};
  }
  protected override get reasonSearch(): ReasonSearch {
    return { operationType: "EXCHANGE" };
  }
  protected override get requestScreen(): FlowScreen {
    return "calderine.exchangetransactionrequestv3";
  }
}
