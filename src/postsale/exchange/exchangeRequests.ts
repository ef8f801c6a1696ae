import type { App } from "../../app";
import { EXCHANGE_OPERATION } from "../../shell/permissions";
import { requestHead } from "../requestHead";
import type { ExchangedItem, ReturnRequest, Transaction } from "../Transaction";
import { type ExchangeItem, type ExchangeParams, voucherValue } from "./exchange";

/** Makes one request for each sale, and one for all products without a receipt. */
export function exchangeRequests(
  app: App,
  { authorizations, customer, exchangeData }: ExchangeParams,
): ReturnRequest[] {
  const groups = new Map<Transaction | undefined, ExchangeItem[]>();
  for (const each of exchangeData?.items ?? [])
    groups.set(each.transaction, [...(groups.get(each.transaction) ?? []), each]);
  return [...groups].map(([sale, items]): ReturnRequest => {
    const { transactionKey, ...head } = requestHead(app);
    const { storeInfo, ...key } = transactionKey;
    const totalValue = voucherValue(items);
    return {
      ...head,
      ...(sale && {
        sourceTransactionKey: sale.key,
        sourceTransactionTotalValue: sale.totalValue,
        orderNumber: sale.orderNumber,
      }),
      transactionKey: { ...storeInfo, ...key, provider: "HALVIX" },
      operationType: "VOUCHER_RETURN",
      authorizations,
      authorizer: { code: authorizations?.[EXCHANGE_OPERATION] || app.userService.operatorCode() },
      customer,
      totalValue,
      fiscalItems: items.map(({ item, quantity, reason }) => ({
        ...item,
        quantitySold: quantity,
        reason,
      })) as ExchangedItem[],
      returnCouponNumber: key.nsu,
      paybackCredits: [{ paymentMethod: "VOUCHER_GIVEX", value: totalValue, paymentCodePlan: "2" }],
    };
  });
}
