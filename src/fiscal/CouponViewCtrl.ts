import type { App } from "../app";
import { Attachment, MailRequest } from "../foundation/MailService";
import type { Visit } from "../shell/Visit";
import { nextSale } from "./nextSale";
import { Printing } from "./Printing";
import { ReceiptMail } from "./ReceiptMail";
import { type PaperType, type Receipt, receipt } from "./receipts";

interface Params {
  /** Base64; a blank where there is none. */
  pdf?: string;
  printContents?: { paperType: PaperType; text: string }[];
  documentTitle?: string;
  showPdf: boolean;
}

/** Where a return, an exchange, a donation or a delivered order ends: its one document, and the way to the next sale. */
export class CouponViewCtrl {
  readonly document: Receipt;
  private readonly printing: Printing;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
    private readonly params: Params,
  ) {
    const contents = (params.printContents ?? []).map(({ paperType, text: data }) => ({
      title: "Doc",
      paperType,
      data,
    }));
    this.document = receipt(app, params.pdf, contents);
    this.printing = new Printing(app, visit, {
      searching: null,
      noPrinters: "Nenhuma impressora disponível",
      done: (printer) => `Documento impresso na impressora ${printer}`,
    });
    if (params.pdf === " " && !contents.length) void this.leaveWithoutDocument();
  }

  get isPdfShown(): boolean {
    return this.params.showPdf && this.document.type === "PDF";
  }
  get canPrint(): boolean {
    return this.business.printing_enabled === true;
  }
  get canSendMail(): boolean {
    return this.business.send_mail_enabled === true;
  }

  async listPrinters(): Promise<void> {
    const isPrinted = await this.printing.print(this.document.printContents);
    if (isPrinted && this.business.redirects_new_sale_when_printing !== false) await this.nextPage();
  }

  doSendMailAction(): void {
    const { email } = this.app.cartService.cart.customer ?? {};
    new ReceiptMail(this.app, email ? [email] : [], () => this.request(), {
      addsTyped: true,
      sent: () => void this.nextPage(),
    });
  }

  /** On to the next sale. */
  async nextPage(): Promise<void> {
    await nextSale(this.app);
  }

  private request(): MailRequest {
    const { base64 } = this.document;
    return Object.assign(new MailRequest(), {
      type: MailRequest.TYPES.SERVICE,
      attachmentContent: base64 ? [new Attachment(base64, `${this.params.documentTitle}.pdf`)] : [],
    });
  }

  private async leaveWithoutDocument(): Promise<void> {
    const told = this.app.alertService.info(
      "Resgate do pedido realizado com sucesso. Nenhum cupom gerado para esta operação.",
    );
    await this.visit.here(told);
    await this.nextPage();
  }

  private get business() {
    return this.app.configService.config.business;
  }
}
