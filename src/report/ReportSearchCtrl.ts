import type { App } from "../app";
import type { ScreenName } from "../shell/states";
import type { Visit } from "../shell/Visit";
import { DateEntry } from "../widgets/fields/DateEntry";
import { ReportChoice } from "./ReportChoice";
import { currentReport, type Report } from "./reports";

export type TerminalType = "ALL" | "NERVA_TOLMO" | "PDV";

/** What a report is to be about. */
export class ReportSearchCtrl {
  readonly report: Report;
  /** The day, or the first of a period. */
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

  /** No day has been sold on that is still to come. */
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

/** What the report's other screens tell of its search. */
export interface SearchParams {
  initialDate?: Date | undefined;
  finalDate?: Date | undefined;
}
