import type { PrintData } from "../../../src/fiscal/receipts";
import { PaperText } from "./PaperText";
import { pdfOf } from "./pdf";

/** A document as it is printed, and as it is looked at and mailed. */
export interface Printable {
  /** For each kind of paper. */
  printData: PrintData[];
  /** Base64. */
  pdf: string;
}

/** Writes a document for every paper: `printable("Vale-troca", (paper) => paper.pair("Valor", "35,90"))`. */
export function printable(documentTitle: string, write: (paper: PaperText) => void): Printable {
  const linesFor = (columns: number) => {
    const paper = new PaperText(columns);
    write(paper);
    return paper.lines;
  };
  const narrow = linesFor(42);
  const data = { THERMAL_42COLS: rollText(narrow), THERMAL_56COLS: rollText(linesFor(56)) };
  return {
    printData: [
      { documentTitle, paperType: "THERMAL_42COLS", base64PrintData: data.THERMAL_42COLS },
      { documentTitle, paperType: "THERMAL_56COLS", base64PrintData: data.THERMAL_56COLS },
      { documentTitle, paperType: "A_SERIES", base64PrintData: pdfOf(linesFor(80), 80, true) },
    ],
    pdf: pdfOf(narrow, 42),
  };
}

/** For an answer that has no place of its own for what is looked at. */
export function withPdf({ pdf, printData }: Printable): PrintData[] {
  return printData.map((each) => ({ ...each, base64PDF: pdf }));
}

/** What the printers of rolls take: plain lines. */
function rollText(lines: string[]): string {
  return Buffer.from(`${lines.join("\n")}\n`).toString("base64");
}
