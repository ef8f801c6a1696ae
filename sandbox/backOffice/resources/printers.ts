import type { PaperType } from "../../../src/fiscal/receipts";
import type { BackOffice } from "../BackOffice";
import type { Routes } from "../calls";

/** A document that a printer has printed. */
export interface Paper {
  /** Counts the papers of all printers. */
  number: number;
  printer: string;
  paperType: PaperType;
  title: string;
  /** Base64. */
  content: string;
}

/** The store's own printers, which belong to no terminal. */
export function printers(routes: Routes, office: BackOffice): void {
  routes.post("/v1/printers/search", (call) => call.json({ success: true, printers: office.data.printers }));

  routes.post("/v1/printers/submit", (call) => {
    const { printerid, contentType, content, title } = call.var.body;
    const printer = office.data.printers.find(({ id }) => id === printerid);
    if (!printer) return call.json({ success: false, message: "impressora não encontrada." });
    const { name, paperType } = printer;
    if ((contentType === "application/pdf") !== (paperType === "A_SERIES"))
      return call.json({ success: false, message: `${name} não imprime ${contentType}.` });
    layDown(office, { printer: name, paperType, title, content });
    return call.json({ success: true, message: "" });
  });
}

/** Puts a paper with all others of the store, whichever printer it came from. */
export function layDown({ data: { papers } }: BackOffice, paper: Omit<Paper, "number">): void {
  papers.push({ ...paper, number: papers.length + 1 });
}
