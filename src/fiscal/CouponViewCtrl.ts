import type { App } from "../app";
import { Attachment, MailRequest } from "../foundation/MailService";
import type { Visit } from "../shell/Visit";
import { nextSale } from "./nextSale";
import { Printing } from "./Printing";
import { ReceiptMail } from "./ReceiptMail";
import { type PaperType, type Receipt, receipt } from "./receipts";

interface Document {
  /** In Base64; a blank when there is no PDF. */
  pdf?: string;
  printContents?: { paperType: PaperType; text: string }[];
}

interface Params extends Document {
  /** The documents of orders that were delivered together with the first one. */
  others?: Document[];
  documentTitle?: string;
  showPdf: boolean;
}

/** Shows the document of a return, an exchange, a donation or a delivered order, and leads to the next sale. */
export class CouponViewCtrl {
  readonly documents: Receipt[];
  /** The document that is shown and printed. */
  document: Receipt;
  private readonly printing: Printing;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
    private readonly params: Params,
  ) {
    const receiptOf = ({ pdf, printContents = [] }: Document) =>
      receipt(
        app,
        pdf,
        printContents.map(({ paperType, text: data }) => ({ title: "Doc", paperType, data })),
      );
    this.document = receiptOf(params);
    this.documents = [this.document, ...(params.others ?? []).map(receiptOf)];
    this.printing = new Printing(app, visit, {
      searching: null,
      noPrinters: "Nenhuma impressora disponível",
      done: (printer) => `Documento impresso na impressora ${printer}`,
    });
    if (params.pdf === " " && !params.printContents?.length) void this.leaveWithoutDocument();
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
    const { document } = this;
    if (!(await this.printing.print(document.printContents))) return;
    document.printed = true;
    const next = this.documents.find(({ printed }) => !printed);
    if (next) this.document = next;
    else if (this.business.redirects_new_sale_when_printing !== false) await this.nextPage();
  }

  doSendMailAction(): void {
    const { email } = this.app.cartService.cart.customer ?? {};
    new ReceiptMail(this.app, email ? [email] : [], () => this.request(), {
      addsTyped: true,
      sent: () => void this.nextPage(),
    });
  }

  /** Begins the next sale. */
  async nextPage(): Promise<void> {
    await nextSale(this.app);
  }

  private request(): MailRequest {
    const name = (place: number) => [this.params.documentTitle, place && place + 1].filter(Boolean).join("-");
    return Object.assign(new MailRequest(), {
      type: MailRequest.TYPES.SERVICE,
      attachmentContent: this.documents.flatMap(({ base64 }, place) =>
        base64 ? new Attachment(base64, `${name(place)}.pdf`) : [],
      ),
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
