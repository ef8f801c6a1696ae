import type { App } from "../app";
import type { ScreenName } from "../shell/states";
import type { SearchParams } from "./ReportSearchCtrl";
import type { SaleSummary, SalesReportResult } from "./ReportService";
import { currentReport, type Report } from "./reports";

/** A report, as one screen passes it to the next: it is stored nowhere else. */
export interface ReportParams extends SalesReportResult {
  saleSummaries: SaleSummary[];
  searchParams: SearchParams;
}

/** Shows the takings by payment method. */
export class ReportResultCtrl {
  readonly report: Report;

  constructor(
    readonly app: App,
    _visit: unknown,
    readonly params: ReportParams,
  ) {
    this.report = currentReport(app);
  }

  async showDetails(): Promise<void> {
    await this.app.utilService.navigateWithoutHistory<ScreenName>(this.report.details, { ...this.params });
  }
}
