import type { App } from "../app";
import type { PaperType } from "../fiscal/receipts";
import type { Digits } from "../foundation/BaseConfig";

/** The takings of one operator at one terminal on one day, by one payment method. */
export interface SaleSummary {
  paymentMethodCode: number;
  paymentMethodDescription: string;
  /** Reais. */
  paymentValue: number;
  /** True for the payment of a sale, false for any other movement of money. */
  sale: boolean;
  terminalNumber?: Digits;
  /** "NERVA_TOLMO" for terminals like this one. */
  terminalType?: string;
  /** A number of the whole report, which only its first line has. */
  octNumber?: Digits;
  operatorCode?: string | undefined;
  operatorName?: string | undefined;
  date?: string;
  /** The brand of the card; may be a blank. */
  paymentAuthorizerBrandName?: string | undefined;
}

export interface SalesReportResult {
  saleSummaries?: SaleSummary[];
  /** The whole report as a document, in Base64. */
  pdf?: string;
  /** The whole report for printers, in Base64. */
  printContents?: { paperType: PaperType; text: string }[];
  documentTitle?: string;
}

/** A list that limits a report. With null the report is about all. */
type Only = Digits[] | null;

/** Asks the back office for reports. A missing date is not sent. */
export class ReportService {
  constructor(private readonly app: App) {}

  /** The store's sales of one day. `receiptVersion` selects the document that comes with the report. */
  consolidatedsales(date: Date | undefined, receiptVersion: number): Promise<SalesReportResult> {
    return this.ask("/store/consolidated", { initialDate: date, finalDate: date, receiptVersion });
  }

  /** The store's sales of one day, by card brand. */
  consolidatedsalesanalytical(
    date: Date | undefined,
    receiptVersion: number,
    terminalNumbers?: Only,
  ): Promise<SalesReportResult> {
    const period = { initialDate: date, finalDate: date };
    return this.ask("/store/consolidated/analytical", { ...period, receiptVersion, terminalNumbers });
  }

  storesales(
    initialDate: Date | undefined,
    finalDate: Date | undefined,
    operatorCodes: Only,
    terminalTypes: string[] | null,
  ): Promise<SalesReportResult> {
    return this.ask("/store", { initialDate, finalDate, operatorCodes, terminalTypes });
  }

  /** The sales of the signed-in operator. */
  operatorsales(
    initialDate: Date | undefined,
    finalDate: Date | undefined,
    terminalTypes: string[] | null,
  ): Promise<SalesReportResult> {
    const operatorCodes = [this.app.userService.operatorCode()];
    return this.ask("/operator", { initialDate, finalDate, operatorCodes, terminalTypes });
  }

  private async ask(path: string, wanted: object): Promise<SalesReportResult> {
    const { configService, fields, httpService, userService } = this.app;
    const { companyNumber, storeNumber, terminalNumber } = configService.config;
    const body = {
      companyNumber,
      storeNumber,
      terminalNumber,
      operatorCode: userService.operatorCode(),
      appInfo: fields.appInfo,
      ...wanted,
    };
    const call = httpService.post<SalesReportResult | null>(`/v1/reports/sales${path}`, body, { needs: [] });
    // An empty answer is a report without lines.
    return (await call) || {};
  }
}
