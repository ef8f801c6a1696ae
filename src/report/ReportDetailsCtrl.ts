import type { App } from "../app";
import { Printing } from "../fiscal/Printing";
import { ReceiptMail } from "../fiscal/ReceiptMail";
import { Attachment, MailRequest } from "../foundation/MailService";
import type { ScreenName } from "../shell/states";
import type { Visit } from "../shell/Visit";
import { groupsBy } from "./groups";
import type { ReportParams } from "./ReportResultCtrl";
import type { SaleSummary } from "./ReportService";
import { currentReport, type Report } from "./reports";

/** Shows a report as cards: one for each terminal, operator or day. A report of one day can be printed and mailed. */
export class ReportDetailsCtrl {
  readonly report: Report;
  readonly cards: SaleSummary[][];
  private readonly printing: Printing;

  constructor(
    readonly app: App,
    visit: Visit,
    readonly params: ReportParams,
  ) {
    this.report = currentReport(app);
    this.cards = this.report.cardsBy.reduce(
      (groups, field) => groups.flatMap((group) => groupsBy(group, field)),
      [params.saleSummaries],
    );
    this.printing = new Printing(app, visit, {
      noPrinters: "Nenhuma impressora disponível",
      done: (printer) => `Documento impresso na impressora ${printer}`,
    });
  }

  get canPrint(): boolean {
    return !this.report.isOfPeriod && this.business.printing_enabled === true;
  }
  get canSendMail(): boolean {
    return !this.report.isOfPeriod && this.business.send_mail_enabled === true;
  }

  async goBack(): Promise<void> {
    await this.app.utilService.navigateWithoutHistory<ScreenName>(this.report.result, { ...this.params });
  }

  async print(): Promise<void> {
    const { printContents } = this.params;
    if (!printContents) {
      this.app.alertService.error("Nenhuma impressora disponível");
      return;
    }
    await this.printing.print(
      printContents.map(({ paperType, text: data }) => ({ title: "Doc", paperType, data })),
    );
  }

  /** Does nothing when the report has no document. */
  sendMail(): void {
    const { documentTitle, pdf } = this.params;
    if (!pdf) return;
    const request = () =>
      Object.assign(new MailRequest(), {
        type: MailRequest.TYPES.REPORT,
        subject: "Relatório Consolidado da Loja",
        attachmentContent: [new Attachment(pdf, `${documentTitle}.pdf`)],
      });
    new ReceiptMail(this.app, [], request, { addsTyped: true, sending: "Aguarde, enviando e-mail..." });
  }

  private get business() {
    return this.app.configService.config.business;
  }
}
