import type { App } from "../app";
import type { Digits } from "../foundation/BaseConfig";

/** The receipt of a past sale. */
export interface PastReceipt {
  /** The day of the sale. */
  date: string;
  terminalNumber: Digits;
  nsu: Digits;
  /** Reais. */
  totalValue: number;
  /** The text for a printer, in Base64. */
  printContent?: string;
}

export interface ReceiptSearch {
  storeNumber?: Digits | undefined;
  terminalNumber?: Digits | undefined;
  nsu?: string | undefined;
  /** CPF or CNPJ. */
  document?: string | undefined;
  initialDate?: Date | undefined;
  finalDate?: Date | undefined;
}

/** Finds the receipts that the back office keeps. */
export class ReprintService {
  constructor(private readonly app: App) {}

  search(wanted: ReceiptSearch): Promise<{ receipts?: PastReceipt[] }> {
    // The back office keeps the receipts of all companies under this number.
    const body = { companyNumber: "00001", ...wanted };
    return this.app.httpService.post("/v1/receipt/search", body, { needs: [] });
  }

  /** The last receipts of a terminal; without one, those of the whole store. */
  searchLastTransactions(
    storeNumber: Digits,
    terminalNumber: Digits | null,
  ): Promise<{ receipts?: PastReceipt[] }> {
    const body = { storeNumber, terminalNumber };
    return this.app.httpService.post("/v1/receipt/search-last-transactions", body, { needs: [] });
  }
}
