import type { App } from "../app";
import { coreOf } from "../capture/epc";
import type { EpcLinkageRequest } from "./RFIDTransactionService";
import type { Transaction, TransactionItem } from "./Transaction";

type Linkage = Pick<EpcLinkageRequest, "operation"> & { nsu: number };

/**
 * The request that tells the back office which tags these items of a finished sale have. `nsu` is a number of this
 * terminal.
 */
export function linkageOf(
  { configService, platform, userService }: App,
  { key }: Transaction,
  fiscalItems: TransactionItem[],
  { nsu, operation }: Linkage,
): EpcLinkageRequest {
  const { companyNumber, storeNumber, terminalNumber: terminal } = configService.config;
  const operator = { code: userService.operatorCode(), name: userService.operatorName() };
  const date = platform.clock.now().toISOString();
  return {
    transactionKey: { companyNumber, storeNumber, terminal, nsu, date },
    sourceTransactionKey: {
      companyNumber: key.companyNumber,
      storeNumber: key.storeNumber,
      terminal: key.terminal,
      nsu: key.nsu,
      date: key.date,
    },
    fiscalItems,
    operator,
    authorizer: operator,
    operation,
  };
}

/** Whether one of these items has this tag. The state of its alarm doesn't matter. */
export function haveTag(items: Pick<TransactionItem, "epcTag">[] | null | undefined, epc: string): boolean {
  return Boolean(items?.some(({ epcTag }) => epcTag && coreOf(epcTag) === coreOf(epc)));
}
