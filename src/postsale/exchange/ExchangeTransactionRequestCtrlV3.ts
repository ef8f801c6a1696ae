import type { ReturnRequest, TransactionKey } from "../Transaction";
import type { ExchangeClosing } from "./closing";
import { ExchangeTransactionRequestCtrl } from "./ExchangeTransactionRequestCtrl";

/** The same where nobody has to allow exchanges: all is from one sale. */
export class ExchangeTransactionRequestCtrlV3 extends ExchangeTransactionRequestCtrl {
  protected override async check([request]: [ReturnRequest]): Promise<ExchangeClosing> {
    const { provider, ...transactionKey } = request.transactionKey as TransactionKey;
    return { requests: [{ ...request, transactionKey, authorizations: null }], isBatch: false };
  }
}
