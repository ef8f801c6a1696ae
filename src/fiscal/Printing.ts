import type { App } from "../app";
import { oneAtATime } from "../shell/oneAtATime";
import type { Visit } from "../shell/Visit";
import type { Printer } from "./PrinterService";
import type { PrintContent } from "./receipts";

/** The texts that a screen changes. */
export interface PrintingHabits {
  /** Covers the screen while printers are searched. With null the screen stays free. */
  searching?: string | null;
  /** Replaces the reason why there are no printers. */
  noPrinters?: string;
  jobTitle?: string;
  done?(printer: string): string;
}

/** One content for each kind of paper, or a function that makes one for any roll. */
type Contents = PrintContent[] | (() => Pick<PrintContent, "title" | "data">);

/** The window in which the operator chooses a printer. */
export interface PrinterChoice {
  printers: Printer[];
  choose(printer: Printer): Promise<void>;
  close(): void;
}

/** Prints a screen's documents. When there are several printers, the operator chooses one. */
export class Printing {
  private readonly alone = oneAtATime();

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    private readonly habits: PrintingHabits = {},
  ) {}

  /**
   * Prints the content that fits the printer's paper. A function is called once the printer is chosen. Returns true
   * when it is printed and the operator has read so; otherwise false, and he has been told why.
   */
  async print(contents: Contents, closeText = "OK"): Promise<boolean> {
    const isPrinted = await this.alone(async () => {
      const [printer, ...others] = await this.findPrinters(contents);
      if (!printer) return false;
      const printOn = (chosen: Printer) => this.printOn(chosen, contents, closeText);
      return others.length ? this.choose([printer, ...others], printOn) : printOn(printer);
    });
    return isPrinted === true;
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

  /** Shows the printers. The window stays open after a failure, because another printer may have paper. */
  private async choose(
    printers: Printer[],
    printOn: (printer: Printer) => Promise<boolean>,
  ): Promise<boolean> {
    // A second tap must not print a second copy.
    const alone = oneAtATime();
    const choice: PrinterChoice = {
      // The device's own printers are the nearest, so they come first.
      printers: printers.sort((a, b) => b.origin - a.origin),
      choose: (printer) =>
        alone(async () => {
          if (await printOn(printer)) window.close(true);
        }),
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
