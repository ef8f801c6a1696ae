import type { App } from "../app";
import type { Visit } from "../shell/Visit";
import type { Printer } from "./PrinterService";
import type { PrintContent } from "./receipts";

/** How a screen differs from the others. */
export interface PrintingHabits {
  /** Over the screen while printers are looked for; null leaves it free. */
  searching?: string | null;
  /** In place of the reason why there are none. */
  noPrinters?: string;
  jobTitle?: string;
  done?(printer: string): string;
}

/** One for each kind of paper, or what makes one for any roll. */
type Contents = PrintContent[] | (() => Pick<PrintContent, "title" | "data">);

/** The window in which a printer is chosen. */
export interface PrinterChoice {
  printers: Printer[];
  choose(printer: Printer): Promise<void>;
  close(): void;
}

/** Prints what a screen has, on a printer that the operator chooses where there are several. */
export class Printing {
  private isRunning = false;

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    private readonly habits: PrintingHabits = {},
  ) {}

  /**
   * Of several contents one that fits the printer's paper; a function makes one for any roll, once a printer is
   * chosen. True: it is printed, and the operator has read so. False: it is not, and he knows why.
   */
  async print(contents: Contents, closeText = "OK"): Promise<boolean> {
    if (this.isRunning) return false;
    this.isRunning = true;
    try {
      const [printer, ...others] = await this.findPrinters(contents);
      if (!printer) return false;
      const printOn = (chosen: Printer) => this.printOn(chosen, contents, closeText);
      return others.length ? await this.choose([printer, ...others], printOn) : await printOn(printer);
    } finally {
      this.isRunning = false;
    }
  }

  private async findPrinters(contents: Contents): Promise<Printer[]> {
    const { alertService, busy, printerService } = this.app;
    const { noPrinters, searching = "Consultando impressoras..." } = this.habits;
    let found: Printer[];
    try {
      const search = printerService.search();
      found = await this.visit.here(searching === null ? search : busy.during(searching, search));
    } catch (failure) {
      if (noPrinters) alertService.error(noPrinters);
      else alertService.restError(failure, "Não foi possível obter impressoras disponíveis!");
      return [];
    }
    const fitting = found.filter((printer) =>
      typeof contents === "function"
        ? printer.paperType !== "A_SERIES"
        : contents.some(({ paperType }) => paperType === printer.paperType),
    );
    if (!fitting.length) alertService.error("Nenhuma impressora disponível para o documento escolhido!");
    return fitting;
  }

  /** The window stays until it is printed or the operator gives up: another printer may have paper. */
  private async choose(
    printers: Printer[],
    printOn: (printer: Printer) => Promise<boolean>,
  ): Promise<boolean> {
    let isPrinting = false;
    const choice: PrinterChoice = {
      // The device's own are the nearest.
      printers: printers.sort((a, b) => b.origin - a.origin),
      choose: async (printer) => {
        // A second tap wants no second copy.
        if (isPrinting) return;
        isPrinting = true;
        if (await printOn(printer)) window.close(true);
        isPrinting = false;
      },
      close: () => window.close(),
    };
    const window = this.app.popups.slideUp<boolean>("views/printerslist", choice);
    return (await this.visit.here(window)) === true;
  }

  private async printOn(printer: Printer, contents: Contents, closeText: string): Promise<boolean> {
    const { alertService, busy, logService } = this.app;
    const { done = (name: string) => `Documento impresso na impressora: [${name}]` } = this.habits;
    try {
      await this.visit.here(busy.during("Imprimindo...", () => this.submit(printer, contents)));
    } catch (failure) {
      logService.error("Erro no envio da impressão: ", failure);
      alertService.restError(failure, "Erro no envio da impressão");
      return false;
    }
    await this.visit.here(alertService.info(done(printer.name), closeText));
    return true;
  }

  private async submit({ id: printerid, origin, paperType }: Printer, contents: Contents): Promise<void> {
    const { configService, printerService } = this.app;
    const { data, title } =
      typeof contents === "function"
        ? contents()
        : (contents.find((each) => each.paperType === paperType) as PrintContent);
    await printerService.submit({
      printerid,
      contentType: paperType === "A_SERIES" ? "application/pdf" : "application/vnd.quor.printer-text",
      content: data,
      title: this.habits.jobTitle ?? title,
      terminal: configService.config.terminalNumber,
      origin,
      paperType,
    });
  }
}
