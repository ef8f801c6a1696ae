import type { ReturnRequest, TransactionKey } from "../Transaction";
import type { ExchangeClosing } from "./closing";
import { ExchangeTransactionRequestCtrl } from "./ExchangeTransactionRequestCtrl";

/** Registers an exchange in stores where nobody has to allow it. All products are from one sale. */
export class ExchangeTransactionRequestCtrlV3 extends ExchangeTransactionRequestCtrl {
  protected override async check([request]: [ReturnRequest]): Promise<ExchangeClosing> {
    const { provider, ...transactionKey } = request.transactionKey as TransactionKey;
    return { requests: [{ ...request, transactionKey, authorizations: null }], isBatch: false };
  }
}
