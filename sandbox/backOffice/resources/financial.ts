import type { Digits } from "../../../src/foundation/BaseConfig";
import { MathUtils } from "../../../src/foundation/MathUtils";
import type { BackOffice } from "../BackOffice";
import { type Routes, sameNumber } from "../calls";
import { dayOf } from "../days";
import { floatReceiptOf } from "../documents/cashFloat";

/** Money that was put into an operator's drawer. */
export interface CashFloat {
  storeNumber: Digits;
  terminalNumber: Digits;
  operatorCode: string;
  operatorName: string;
  authorizerName: string;
  /** Identifies the entry, together with the terminal and the day. */
  nsu: number;
  amount: number;
  date: string;
}

/** The money in the operators' drawers, and the documents of orders. */
export function financial(routes: Routes, office: BackOffice): void {
  routes.post("/v1/financial/balance/store", (call) => call.json({ balances: balancesOf(office) }));
  routes.post("/v1/financial/balance/operator", (call) =>
    call.json({ balances: balancesOf(office).filter((each) => each.operatorCode === call.var.user?.id) }),
  );

  routes.post("/v1/financial/cash/float-entry", (call) => {
    const entry: CashFloat = call.var.body;
    const { cashFloats } = office.data;
    const known = cashFloats.find(
      ({ date, nsu, terminalNumber }) =>
        nsu === entry.nsu &&
        sameNumber(terminalNumber, entry.terminalNumber) &&
        dayOf(date) === dayOf(entry.date),
    );
    if (!known) cashFloats.push(entry);
    const { pdf, printData } = floatReceiptOf(office, known ?? entry);
    return call.json({ pdfDocumentBase64PrintData: pdf, printData });
  });

  routes.post("/v1/orders/financial/payment/generic", (call) => call.json({ data: [] }));
  routes.post("/v1/orders/financial/serviceitem/process", (call) => call.json({ data: [] }));
}

/** The money in the drawers: the amount of the morning, and all that came in since. At night they are emptied. */
function balancesOf({ clock, data }: BackOffice) {
  const now = clock.now();
  const balances = data.balances.map((each) => ({ ...each, lastUpdate: now.toISOString() }));
  const add = (operatorCode: string, terminalNumber: Digits, amount: number, date: Date | string) => {
    if (!amount || dayOf(date) !== dayOf(now)) return;
    let balance = balances.find(
      (each) => each.operatorCode === operatorCode && sameNumber(each.terminalNumber, terminalNumber),
    );
    if (!balance) {
      const operatorName = data.users.find(({ id }) => id === operatorCode)?.name ?? operatorCode;
      balance = {
        operatorCode,
        operatorName,
        terminalNumber: Number(terminalNumber),
        balance: 0,
        lastUpdate: "",
      };
      balances.push(balance);
    }
    balance.balance = MathUtils.add(balance.balance, amount);
    balance.lastUpdate = new Date(date).toISOString();
  };
  for (const { amount, date, operatorCode, terminalNumber } of data.cashFloats)
    add(operatorCode, terminalNumber, amount, date);
  for (const { date, sale, state, terminal } of data.sales) {
    const inCash = sale.salePayments.filter(({ paymentCodeMethod }) => paymentCodeMethod === "CASH");
    const amount = inCash.reduce((sum, { paymentValue }) => MathUtils.add(sum, paymentValue), 0);
    if (state === "confirmed") add(sale.operatorCode ?? "", terminal, amount, date);
  }
  return balances;
}
