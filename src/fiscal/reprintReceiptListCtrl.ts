import type { App } from "../app";
import { fromBase64, toBase64 } from "../platform/base64";
import type { Visit } from "../shell/Visit";
import { Printing } from "./Printing";
import type { PastReceipt } from "./ReprintService";
import type { PrintContent } from "./receipts";

/** Lists the receipts that were found. Those that the operator taps are printed together, in this order. */
export class reprintReceiptListCtrl {
  readonly receipts: PastReceipt[];
  selected: PastReceipt[] = [];
  private readonly printing: Printing;

  constructor(
    readonly app: App,
    visit: Visit,
    { receipts = [] }: { receipts?: PastReceipt[] },
  ) {
    this.receipts = receipts;
    this.printing = new Printing(app, visit, {
      noPrinters: "Nenhuma impressora disponível",
      jobTitle: "reprint - coupon",
      done: (printer) => `Documento impresso na impressora ${printer}${this.leftOut()}`,
    });
  }

  toggle(receipt: PastReceipt): void {
    const { date, totalValue } = receipt;
    this.app.logService.info(`Cupom selecionado. Data: ${date}, valor: ${totalValue}.`);
    const others = this.selected.filter((each) => each !== receipt);
    this.selected = others.length < this.selected.length ? others : [...others, receipt];
  }

  async print(): Promise<void> {
    const { logService, utilService } = this.app;
    logService.info("iniciando listagem de impressoras");
    if (await this.printing.print(() => this.content())) await utilService.navigateToMainScreen();
  }

  /** Names the chosen receipts that have no text, and so are not on the paper. */
  private leftOut(): string {
    const numbers = this.selected.flatMap(({ nsu, printContent }) => (printContent ? [] : nsu));
    return numbers.length ? `. Sem texto para imprimir: cupom ${numbers.join(", ")}.` : "";
  }

  /** Joins the chosen receipts into one text. */
  private content(): Pick<PrintContent, "title" | "data"> {
    const { logService } = this.app;
    logService.info("preparando dados para impressão");
    const texts = this.selected.flatMap(({ printContent }) => printContent || []);
    if (!texts.length) throw new Error("Dados para impressão não foram retornados");
    try {
      const bytes = texts.flatMap((text) => [...fromBase64(text)]);
      logService.info("enviando dados para impressão");
      return { title: "Cupom", data: toBase64(Uint8Array.from(bytes)) };
    } catch (failure) {
      logService.error(failure);
      throw new Error("Falha inesperada durante impressão");
    }
  }
}
