import type { App } from "../app";
import { DateEntry } from "../foundation/entries/DateEntry";
import type { ScreenName } from "../shell/states";
import type { Visit } from "../shell/Visit";
import { ReportChoice } from "./ReportChoice";
import { currentReport, type Report } from "./reports";

export type TerminalType = "ALL" | "NERVA_TOLMO" | "PDV";

/** Asks the operator for the days, terminals and operators of a report. */
export class ReportSearchCtrl {
  readonly report: Report;
  /** The day, or the first day of a period. */
  readonly initialDate: DateEntry;
  readonly finalDate: DateEntry;
  terminalType: TerminalType = "ALL";
  readonly choice: ReportChoice | undefined;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
  ) {
    this.report = currentReport(app);
    const today = app.platform.clock.now();
    this.initialDate = new DateEntry(today);
    this.finalDate = new DateEntry(today);
    const { choice } = this.report;
    this.choice = choice && new ReportChoice(app, visit, choice);
  }

  get terminalTypes(): string[] | null {
    return this.terminalType === "ALL" ? null : [this.terminalType];
  }

  /** There are no sales on a future day. */
  get canSearch(): boolean {
    const { finalDate, initialDate, report } = this;
    const now = this.app.platform.clock.now();
    if (initialDate.isWrong || finalDate.isWrong) return false;
    return report.isOfPeriod === true || !(initialDate.date && initialDate.date > now);
  }

  async search(): Promise<void> {
    const { report } = this;
    const { alertService, busy, utilService } = this.app;
    try {
      const answer = await this.visit.here(busy.during("Por favor, aguarde...", () => report.ask(this)));
      const { documentTitle, pdf, printContents, saleSummaries } = answer;
      if (!saleSummaries?.length) throw new Error("Nenhuma informação encontrada!");
      const searchParams = this.searchParams();
      const document = { pdf, printContents, documentTitle: documentTitle || "Relatorio" };
      await utilService.navigateWithoutHistory<ScreenName>(report.result, {
        saleSummaries,
        searchParams,
        ...document,
      });
    } catch (failure) {
      alertService.restError(failure, "Não foi possível consultar o relatório.");
    }
  }

  private searchParams(): SearchParams {
    const { finalDate, initialDate, report } = this;
    return { initialDate: initialDate.date, finalDate: (report.isOfPeriod ? finalDate : initialDate).date };
  }
}

/** The days of the search, for the report's other screens. */
export interface SearchParams {
  initialDate?: Date | undefined;
  finalDate?: Date | undefined;
}
