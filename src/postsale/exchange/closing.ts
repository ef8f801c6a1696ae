import type { App } from "../../app";
import type { ClosingRoad, ClosingStep } from "../../fiscal/ClosingService";
import { isRefusal, mayHaveHappened, messageOf, statusOf } from "../../foundation/failures";
import { MathUtils } from "../../foundation/MathUtils";
import { doubtAbout, hasDocument, LATEST_ARRIVAL, leftOf, nameOf, PAUSE, searchFor, tell } from "../closing";
import { namesOf } from "../returns/reversals";
import type { ReturnRequest, ReturnResult, Transaction, TransactionItem } from "../Transaction";

/** An exchange that is being registered: the customer gets a voucher, or other goods of the same kind. */
export interface ExchangeClosing {
  requests: ReturnRequest[];
  /** Whether the requests are registered together. Otherwise there is only one. */
  isBatch: boolean;
  answer?: ReturnResult | null;
  _failure?: unknown;
}

export const NOT_EXCHANGED = "Não foi possível prosseguir com a geração do VT.";

/** Fails when the customer already has money for the goods, from a return that was not finished. */
export async function refuseIfPaidBack({ givenBack }: App, sales: Transaction[]): Promise<void> {
  for (const sale of sales) {
    const notice = await givenBack.noticeOf(namesOf(sale));
    if (notice) throw new Error(notice);
  }
}

/** Registers the exchange, and returns its document; nothing when it has none. Fails with the text to show. */
export async function registerExchange(
  { closingService, screens }: App,
  closing: ExchangeClosing,
): Promise<ReturnResult | undefined> {
  screens.prepare("calderine.couponview");
  if ((await closingService.close("exchanges", closing)) === "givenUp") throw closing._failure;
  return hasDocument(closing.answer) ? closing.answer : undefined;
}

/** The steps of an exchange. To register it is final: a second request would give another voucher for the same goods. */
export function exchangesRoad(app: App): ClosingRoad<ExchangeClosing> {
  return { steps: { register: register(app), tell: tell(app, ({ requests }) => requests) } };
}

function register(app: App): ClosingStep<ExchangeClosing> {
  return {
    async run({ data }) {
      const { isBatch, requests } = data;
      const { transactionReturnService } = app;
      data.answer = await (isBatch
        ? transactionReturnService.bacthReturn({ returnRequests: requests })
        : transactionReturnService.return(requests[0] as ReturnRequest));
    },

    async failed(session, { _isResumed, data }, failure) {
      const { alertService, busy } = app;
      const mayArrive = () => !_isResumed && !session.ended && isCutOff(failure);
      const look = async () => (isRefusal(failure) ? false : cameBackAtLast(app, data.requests, mayArrive));
      const isBack = await session.here(busy.during("Por favor, aguarde...", session.orEnd(look())));
      if (isBack) return "goOn";
      // After a restart the request may still be on its way. So goods that are still in their sale prove nothing.
      const isDoubtful = _isResumed || (isBack === undefined && mayHaveHappened(failure));
      const outcome = isDoubtful ? doubtAbout(data.requests) : `${nameOf(data.requests)} não foi concluída.`;
      data._failure = isDoubtful ? `${messageOf(failure, NOT_EXCHANGED)}<br>${outcome}` : failure;
      const after = async () => {
        if (_isResumed) await alertService.alert("Aviso!", outcome);
      };
      return { notice: false, after };
    },
  };
}

/** Whether the back office may still be at work on the request: the line broke, or a gateway didn't wait for the answer. */
function isCutOff(failure: unknown): boolean {
  const status = Number(statusOf(failure));
  return !(status >= 400) || [408, 502, 504].includes(status);
}

/**
 * Looks whether the goods have left their sale. While the request may still arrive, looks again: goods that are still
 * there prove nothing.
 */
async function cameBackAtLast(
  app: App,
  requests: ReturnRequest[],
  mayArrive: () => boolean,
): Promise<boolean | undefined> {
  for (let waited = 0; ; waited += PAUSE) {
    const isBack = await cameBack(app, requests);
    if (isBack !== false || !mayArrive() || waited >= LATEST_ARRIVAL) return isBack;
    await new Promise<void>((goOn) => app.platform.clock.after(PAUSE, goOn));
  }
}

/** Whether the goods have left their sale. Nothing when that can't be told: they have no receipt, or nobody answers. */
async function cameBack(
  { logService, transactionReturnService, transactionSearchService }: App,
  requests: ReturnRequest[],
): Promise<boolean | undefined> {
  const request = requests.find(({ sourceTransactionKey }) => sourceTransactionKey);
  if (!request) return undefined;
  const key = request.sourceTransactionKey as Transaction["key"];
  const { fiscalItems, operationType, tuples } = request;
  const items =
    tuples?.map(({ srcItem }) => ({ ...srcItem, quantitySold: srcItem.quantity })) ??
    (fiscalItems as (TransactionItem & { quantitySold: number })[]);
  // Asks the service that has found the sale before.
  const service = operationType === "EXCHANGE" ? transactionReturnService : transactionSearchService;
  try {
    const { transaction } = await service.search(searchFor({ key }));
    return (
      transaction &&
      items.every(
        (line) => leftOf(line, transaction) <= MathUtils.subtract(line.quantity, line.quantitySold, 3),
      )
    );
  } catch (failure) {
    logService.error(failure);
    return undefined;
  }
}
