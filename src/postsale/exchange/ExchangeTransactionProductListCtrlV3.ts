import type { FlowScreen } from "../../shell/states";
import type { ReasonSearch } from "../TransactionReturnService";
import { ExchangeTransactionProductListCtrl } from "./ExchangeTransactionProductListCtrl";

/** The list of products in stores where nobody has to allow exchanges. */
export class ExchangeTransactionProductListCtrlV3 extends ExchangeTransactionProductListCtrl {
  /** Starts without permissions. Later screens may add some. */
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
