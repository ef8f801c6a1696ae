import type { BackOffice } from "../BackOffice";
import type { BillPayment } from "../bills";
import { type Printable, printable } from "./printable";
import { amount, timeText, writeStore } from "./sale";

/** The customer's receipt for the bills that he has paid. */
export function billReceiptOf(office: BackOffice, { data }: BillPayment): Printable {
  const { billing, customerIdentification, operatorCode, payments, transactionKey } = data;
  return printable("Pagamento de cobranças", (paper) => {
    writeStore(paper, office, transactionKey);
    paper.centre("Comprovante de pagamento de cobranças");
    paper.centre(customerIdentification.name ?? "");
    paper.rule();
    for (const bill of billing.flatMap(({ billingItems }) => billingItems)) {
      const { contractCode, installmentNumber, installmentTotalValue, type } = bill;
      const name =
        type === "CARD_STATEMENT"
          ? "Fatura"
          : `Contrato ${Number(contractCode)}, parcela ${installmentNumber}`;
      paper.pair(name, amount(installmentTotalValue));
    }
    paper.rule();
    for (const { paymentValue } of payments) paper.pair("Cartão de débito", amount(Number(paymentValue)));
    paper.centre(timeText(transactionKey.date));
    paper.centre(`PDV ${transactionKey.terminalNumber} NSU ${transactionKey.nsu} Operador ${operatorCode}`);
  });
}
