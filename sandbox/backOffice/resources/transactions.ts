import type { TransactionItem } from "../../../src/postsale/Transaction";
import type { BackOffice } from "../BackOffice";
import { type Call, type Routes, refusal } from "../calls";
import { finishedSales, type SoldSale } from "../sales";
import { findTransaction, providerOf, transactionOf } from "../transactions";

const DAY = 24 * 60 * 60 * 1000;

/** Finds finished sales by receipt, customer or tag. */
export function transactions(routes: Routes, office: BackOffice): void {
  const one = (call: Call) => {
    const { provider, transactionKey } = call.var.body;
    const sold = findTransaction(office, transactionKey, provider);
    return sold
      ? call.json({ transaction: transactionOf(office, sold) })
      : refusal(call, 404, "Venda não encontrada.");
  };
  routes.post("/v1/transaction/search", one);
  routes.post("/v1/returns/search-transaction", one);

  routes.post("/v1/transaction/search/list", (call) => {
    const { customer, daysToSearch = 90, epcTags, provider } = call.var.body;
    const now = office.clock.now().getTime();
    const isWanted = (sold: SoldSale) =>
      epcTags
        ? sold.sale.fiscalItems.some(({ epcTag }) => epcTags.includes(epcTag))
        : sold.sale.customer?.document === customer.document &&
          providerOf(sold) === provider &&
          now - sold.date.getTime() < daysToSearch * DAY;
    const found = finishedSales(office).filter(isWanted);
    return call.json({ transactions: found.map((sold) => transactionOf(office, sold)) });
  });

  routes.post("/v1/transaction/rfid/linkage", (call) => {
    const { fiscalItems, sourceTransactionKey } = call.var.body;
    const sold = findTransaction(office, sourceTransactionKey);
    if (!sold) return refusal(call, 404, "Venda não encontrada.");
    for (const { epcTag, epcTagAlarmDisabled, sequenceId } of fiscalItems as TransactionItem[]) {
      const line = sold.sale.fiscalItems.find((each, place) => (each.sequenceId ?? place + 1) === sequenceId);
      if (line) Object.assign(line, { epcTag, epcTagAlarmDisabled });
    }
    return call.json({});
  });
}
