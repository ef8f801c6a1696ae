import type { App } from "../app";
import type { Digits } from "../foundation/BaseConfig";
import { inTime, within } from "../platform/clock";
import type { DevicePrinter } from "../platform/printer";
import type { PaperType } from "./receipts";

/** Printers of the back office, and those in or near the device. */
const ORIGIN_WS = 1;
export const ORIGIN_PLUGIN = 2;

export interface Printer {
  origin: typeof ORIGIN_WS | typeof ORIGIN_PLUGIN;
  id: string;
  name: string;
  paperType: PaperType;
}

interface PrintJob {
  printerid: string;
  contentType: keyof typeof mimeTypes;
  /** Base64. */
  content: string;
  title: string;
  terminal: Digits;
  origin: Printer["origin"];
  paperType: PaperType;
}

/** The numbers that the device's kit has for them. */
const paperTypes = { THERMAL_42COLS: 1, THERMAL_56COLS: 2, A_SERIES: 4 };
const mimeTypes = { "application/vnd.quor.printer-text": 1, "application/pdf": 2 };

/** In milliseconds. A search is short, because a customer is waiting. Printing a long receipt takes more time. */
const SEARCH_LIMIT = 20_000;
const PRINT_LIMIT = 120_000;

/** Finds printers and sends them documents. */
export class PrinterService {
  constructor(private readonly app: App) {}

  /**
   * The printers of the back office, then those of the device. When one side fails, the printers of the other are still
   * listed.
   */
  async search(wanted = { connection_status: "ONLINE" }): Promise<Printer[]> {
    const { httpService, platform } = this.app;
    const { clock, printer: kit } = platform;
    const [answer, found = []] = await Promise.all([
      within(clock, SEARCH_LIMIT, httpService.post<SearchAnswer>("/v1/printers/search", wanted)),
      kit && within(clock, SEARCH_LIMIT, kit.listPrinters()),
    ]);
    const known = (answer?.success === true && answer.printers) || [];
    const printers = [
      ...known.map((each) => ({ ...each, origin: ORIGIN_WS }) as const),
      ...found.flatMap(ofDevice),
    ];
    if (!printers.length) throw new Error("NO_PRINTERS_FOUND");
    return printers;
  }

  async submit({ origin, paperType, ...job }: PrintJob): Promise<unknown> {
    const { clock, printer: kit } = this.app.platform;
    if (origin === ORIGIN_WS) return this.submitToBackOffice(job);
    if (!kit) throw new Error("Origin not supported");
    const { printerid: uuid, contentType, content: data, title } = job;
    const request = { uuid, data, title, mimeType: mimeTypes[contentType], paperType: paperTypes[paperType] };
    return inTime(clock, PRINT_LIMIT, kit.print(request));
  }

  private async submitToBackOffice(job: Omit<PrintJob, "origin" | "paperType">): Promise<string> {
    // A repeated call could print a second copy, so only the person at the printer can decide to send it again.
    const options = { needs: ["success"], once: true } as const;
    const answer = await this.app.httpService.post<SubmitAnswer>("/v1/printers/submit", job, options);
    if (!answer.success) throw new Error(`Erro enviando impresso: ${answer.message ?? ""}`);
    return "SUCCESS";
  }
}

interface SearchAnswer {
  success?: boolean;
  printers?: Omit<Printer, "origin">[];
}

interface SubmitAnswer {
  success: boolean;
  message?: string;
}

/** Nothing for a printer whose paper the app doesn't know: no document would fit. */
function ofDevice({ uuid, name, paperType: code }: DevicePrinter): Printer | [] {
  const paperType = (Object.keys(paperTypes) as PaperType[]).find((each) => paperTypes[each] === code);
  return paperType ? { origin: ORIGIN_PLUGIN, id: uuid, name, paperType } : [];
}
