import type { BackOffice } from "../BackOffice";
import type { CashFloat } from "../resources/financial";
import { type Printable, printable } from "./printable";
import { amount, timeText, writeStore } from "./sale";

/** The operator's receipt for money that was put into his drawer. */
export function floatReceiptOf(office: BackOffice, entry: CashFloat): Printable {
  const { authorizerName, date, nsu, operatorCode, operatorName, terminalNumber } = entry;
  return printable("Suprimento de caixa", (paper) => {
    writeStore(paper, office, entry);
    paper.centre("Comprovante de suprimento de caixa");
    paper.rule();
    paper.pair("Valor R$", amount(entry.amount));
    paper.pair("Operador", `${operatorCode} ${operatorName}`);
    paper.pair("Autorizado por", authorizerName);
    paper.rule();
    paper.centre(timeText(date));
    paper.centre(`PDV ${terminalNumber} NSU ${nsu}`);
    paper.write("");
    paper.centre("_".repeat(30));
    paper.centre("Assinatura");
  });
}
