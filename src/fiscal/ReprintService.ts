import type { App } from "../app";
import type { Digits } from "../foundation/BaseConfig";

/** The receipt of a past sale. */
export interface PastReceipt {
  /** Of the sale. */
  date: string;
  terminalNumber: Digits;
  nsu: Digits;
  /** Reais. */
  totalValue: number;
  /** What a printer takes, in Base64. */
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

/** The receipts that the back office keeps. */
export class ReprintService {
  constructor(private readonly app: App) {}

  search(wanted: ReceiptSearch): Promise<{ receipts?: PastReceipt[] }> {
    // The receipts of all companies are kept under this one.
    const body = { companyNumber: "00001", ...wanted };
    return this.app.httpService.post("/v1/receipt/search", body, { needs: [] });
  }

  /** Of the whole store where no terminal is given. */
  searchLastTransactions(
    storeNumber: Digits,
    terminalNumber: Digits | null,
  ): Promise<{ receipts?: PastReceipt[] }> {
    const body = { storeNumber, terminalNumber };
    return this.app.httpService.post("/v1/receipt/search-last-transactions", body, { needs: [] });
  }
}
