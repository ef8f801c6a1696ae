import type { App } from "../app";
import { DateEntry } from "../foundation/entries/DateEntry";
import { DocumentEntry } from "../foundation/entries/DocumentEntry";
import { toJson } from "../foundation/json";
import { isInteger } from "../foundation/values";
import type { Visit } from "../shell/Visit";
import type { ReceiptSearch } from "./ReprintService";
import { showReceipts } from "./reprint";

const DAY = 24 * 60 * 60 * 1000;

/** Finds receipts by the customer's document, or by the numbers that are printed on them. */
export class reprintSearchCtrl {
  /** Whether the search is by the receipt's numbers, and not by the customer's document. */
  readonly isByNumbers: boolean;
  readonly document: DocumentEntry;
  storeNumber = "";
  terminalNumber = "";
  nsu = "";
  readonly initialDate: DateEntry;
  readonly finalDate: DateEntry;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
    { option }: { option?: "DOCUMENT" | "NSU" },
  ) {
    this.isByNumbers = option === "NSU";
    this.document = new DocumentEntry(app);
    const today = app.platform.clock.now();
    this.initialDate = new DateEntry(today);
    this.finalDate = new DateEntry(today);
  }

  async search(): Promise<void> {
    const { logService, reprintService } = this.app;
    const wanted = this.wanted();
    logService.info(`Iniciando consulta de cupom: '${toJson(wanted)}.'`);
    await showReceipts(this.app, this.visit, {
      waiting: "Aguarde...",
      search: () => {
        this.check(wanted);
        return reprintService.search(wanted);
      },
      found: (count) => `Retornados ${count} cupons para o CPF/CNPJ informado.`,
    });
  }

  private wanted(): ReceiptSearch {
    const { document, isByNumbers, nsu, storeNumber, terminalNumber } = this;
    const sought = isByNumbers
      ? { storeNumber, terminalNumber: terminalNumber || undefined, nsu: nsu || undefined }
      : { document: document.text };
    return { ...sought, initialDate: this.initialDate.date, finalDate: this.finalDate.date };
  }

  /** Fails with the first thing that the operator has to correct. */
  private check({ finalDate, initialDate, nsu, storeNumber, terminalNumber }: ReceiptSearch): void {
    const { document, isByNumbers } = this;
    if (!isByNumbers && document.state === "partial") throw new Error("CPF/CNPJ vazio ou inválido");
    if (isByNumbers && !isInteger(storeNumber)) throw new Error("Número da loja vazio ou inválido!");
    if (terminalNumber && !isInteger(terminalNumber)) throw new Error("Número do terminal inválido!");
    if (nsu && !isInteger(nsu)) throw new Error("Número do NSU inválido!");
    // Whoever has the numbers may not know the day.
    if (isByNumbers && !this.initialDate.digits) return;
    if (!initialDate) throw new Error("Data (início) inválida!");
    if (!finalDate) throw new Error("Data (fim) inválida!");
    const now = this.app.platform.clock.now();
    if (initialDate > now) throw new Error("Data (início) superior à data atual!");
    if (finalDate < new Date(now.toDateString())) throw new Error("Data (fim) inferior à data atual!");
    const { reprint_max_interval_days: limit } = this.app.configService.config.business;
    const days = Math.round((finalDate.getTime() - initialDate.getTime()) / DAY);
    if (limit && days > limit) throw new Error(`Intervalo entre datas deve ser de no máximo ${limit} dias!`);
  }
}
