import type { PaperType } from "../../../src/fiscal/receipts";
import type { BackOffice } from "../BackOffice";
import type { Routes } from "../calls";

/** What came out of a printer. */
export interface Paper {
  /** In the order of all printers. */
  number: number;
  printer: string;
  paperType: PaperType;
  title: string;
  /** Base64. */
  content: string;
}

/** The printers of the store that stand beside no device. */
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

/** All paper of the store lies in one place, whichever printer it came from. */
export function layDown({ data: { papers } }: BackOffice, paper: Omit<Paper, "number">): void {
  papers.push({ ...paper, number: papers.length + 1 });
}
