import type { App } from "../app";
import type { PaperType } from "../fiscal/receipts";
import { APP_NAME } from "../foundation/AppFields";
import type { Digits } from "../foundation/BaseConfig";

/** What came in by one way to pay, at one terminal, by one operator, on one day. */
export interface SaleSummary {
  paymentMethodCode: number;
  paymentMethodDescription: string;
  /** Reais. */
  paymentValue: number;
  /** Paid for a sale; else it is any other movement of money. */
  sale: boolean;
  terminalNumber?: Digits;
  /** "NERVA_TOLMO" for terminals like this one. */
  terminalType?: string;
  /** Of the whole report, in its first line. */
  octNumber?: Digits;
  operatorCode?: string | undefined;
  operatorName?: string | undefined;
  date?: string;
  /** Of the card; may be a blank. */
  paymentAuthorizerBrandName?: string | undefined;
}

export interface SalesReportResult {
  saleSummaries?: SaleSummary[];
  /** The whole report to look at, in Base64. */
  pdf?: string;
  /** The same for printers, in Base64. */
  printContents?: { paperType: PaperType; text: string }[];
  documentTitle?: string;
}

/** The lists that limit a report; null leaves nobody out. */
type Only = Digits[] | null;

/** The reports of the back office. A date that is missing does not travel. */
export class ReportService {
  constructor(private readonly app: App) {}

  /** Of one day. The version tells which document comes along. */
  consolidatedsales(date: Date | undefined, receiptVersion: number): Promise<SalesReportResult> {
    return this.ask("/store/consolidated", { initialDate: date, finalDate: date, receiptVersion });
  }

  /** The same by card brands. */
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

  /** What the signed-in operator took himself. */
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
      appInfo: { name: APP_NAME, version: fields.appVersion },
      ...wanted,
    };
    const call = httpService.post<SalesReportResult | null>(`/v1/reports/sales${path}`, body, { needs: [] });
    // An empty answer is a report without lines.
    return (await call) || {};
  }
}
