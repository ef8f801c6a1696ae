import type { Digits } from "../../../src/foundation/BaseConfig";
import type { BackOffice } from "../BackOffice";
import { type Printable, printable } from "./printable";
import { timeText, writeStore } from "./sale";

interface Exit {
  storeNumber: Digits;
  ticketNumber: string;
  saleDate: string;
}

/** The receipt that the customer shows at the barrier if it stays shut. */
export function exitReceiptOf(office: BackOffice, { saleDate, storeNumber, ticketNumber }: Exit): Printable {
  return printable("Estacionamento", (paper) => {
    writeStore(paper, office, { storeNumber });
    paper.centre("Saída do estacionamento autorizada");
    paper.rule();
    paper.pair("Ticket", ticketNumber);
    paper.centre(timeText(saleDate));
  });
}
