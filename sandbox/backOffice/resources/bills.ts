import type { BackOffice } from "../BackOffice";
import { type BillAccount, type BillPayment, findPayment, openBills, paidBills } from "../bills";
import { type Routes, refusal } from "../calls";
import { billReceiptOf } from "../documents/bills";
import { withPdf } from "../documents/printable";

const PAID = "Há cobranças que já foram pagas.";

/** Finds customers' bills, and takes their payments. */
export function bills(routes: Routes, office: BackOffice): void {
  const areOpen = (payment: BillPayment) => {
    const open = openBills(office);
    return paidBills(payment).every((key) => open.has(key));
  };
  routes.post("/v1/billing-payment/search", (call) => {
    const { cardNumber, contractCode, customerDocument } = call.var.body;
    const { billAccounts, customers } = office.data;
    const isMeant = ({ cardNumbers, contracts, document }: BillAccount) =>
      customerDocument
        ? document === customerDocument
        : cardNumber
          ? cardNumbers.includes(cardNumber)
          : contracts.some((each) => each.contractCode === contractCode);
    const account = billAccounts.find(isMeant);
    if (!account) return refusal(call, 404, "Nenhuma cobrança encontrada para este cliente.");
    const { cardStatements, contracts, document } = account;
    const { name } = customers.find((each) => each.document === document) ?? {};
    const open = openBills(office);
    return call.json({
      customer: { name, document, totalCreditValue: 2000, availableCreditValue: 1250.9 },
      contracts: contracts.filter(
        (each) => open.has(each.debtIdentifier) && (!contractCode || each.contractCode === contractCode),
      ),
      cardStatements: cardStatements.filter((each) => !contractCode && open.has(each.debtIdentifier)),
    });
  });

  routes.post("/v1/billing-payment/integrate", (call) => {
    const { data } = call.var.body;
    const { billPayments } = office.data;
    const payment: BillPayment = { state: "open", data };
    if (!areOpen(payment)) return refusal(call, 409, PAID);
    billPayments.push(payment);
    return call.json({ printData: withPdf(billReceiptOf(office, payment)), isAutoEmailEnable: false });
  });

  routes.post("/v1/billing-payment/confirm", (call) => {
    const payment = findPayment(office, call.var.body.transactionKey);
    if (!payment) return refusal(call, 404, "Pagamento não encontrado.");
    if (payment.state === "open" && !areOpen(payment)) return refusal(call, 409, PAID);
    payment.state = "confirmed";
    return call.json({});
  });
}
