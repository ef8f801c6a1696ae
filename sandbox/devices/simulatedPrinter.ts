import type { Fetch } from "../../src/platform/browser/fetchWire";
import type { DevicePrinter, PrintRequest, QuorPrint } from "../../src/platform/printer";
import type { Paper } from "../backOffice/resources/printers";
import { standIn } from "./standIn";

const paperTypes: Record<number, Paper["paperType"]> = {
  1: "THERMAL_42COLS",
  2: "THERMAL_56COLS",
  4: "A_SERIES",
};

/** The handheld's printer. Its papers lie on the desk, with those of the store's other printers. */
export class SimulatedPrinter implements QuorPrint {
  readonly keeps = ["state"];
  /** "silent": it takes a job, and never answers. */
  state: "ready" | "empty" | "silent" = "ready";
  printers: DevicePrinter[] = [{ uuid: "internal", name: "Impressora do aparelho", paperType: 1 }];
  /** The papers of all printers, in order. */
  papers: Paper[] = [];

  constructor(private readonly fetch: Fetch) {}

  async listPrinters(): Promise<DevicePrinter[]> {
    return this.printers;
  }

  async print({ uuid, data, title, paperType }: PrintRequest): Promise<void> {
    if (this.state === "silent") return new Promise(() => {});
    if (this.state === "empty") throw new Error("Impressora sem papel.");
    const printer = this.printers.find((each) => each.uuid === uuid);
    if (printer?.paperType !== paperType) throw new Error("Impressora não encontrada.");
    const paper = { printer: printer.name, paperType: paperTypes[paperType], title, content: data };
    await this.fetch(standIn("papers"), { method: "POST", body: JSON.stringify(paper) });
    await this.collect();
  }

  /** Wraps the connection to the back office, so that papers of the store's other printers are collected, too. */
  watching(fetch: Fetch): Fetch {
    return async (url, request) => {
      const answer = await fetch(url, request);
      if (url.endsWith("/v1/printers/submit")) await this.collect();
      return answer;
    };
  }

  async collect(): Promise<void> {
    this.papers = await (await this.fetch(standIn("papers"), {})).json();
  }
}
