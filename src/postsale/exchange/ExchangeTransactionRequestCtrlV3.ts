import type { ReturnRequest, ReturnResult, TransactionKey } from "../Transaction";
import { ExchangeTransactionRequestCtrl } from "./ExchangeTransactionRequestCtrl";

/** The same where nobody has to allow exchanges: all is from one sale. */
export class ExchangeTransactionRequestCtrlV3 extends ExchangeTransactionRequestCtrl {
  protected override register([request]: [ReturnRequest]): Promise<ReturnResult> {
    const { provider, ...transactionKey } = request.transactionKey as TransactionKey;
    return this.app.transactionReturnService.return({ ...request, transactionKey, authorizations: null });
  }
}
