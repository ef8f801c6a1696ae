import type { App } from "../app";
import { Attachment } from "../foundation/MailService";
import type { SlideDocument } from "../widgets/DocumentSlides";

/** A document of the back office, or a part of one, for one kind of paper. */
export interface PrintData {
  /** Parts with the same title belong to one document. */
  documentTitle: string;
  paperType: PaperType;
  /** A PDF for sheets; for rolls a text in the printers' own format. */
  base64PrintData: string;
  /** The document for the screen. */
  base64PDF?: string;
}

export type PaperType = "A_SERIES" | "THERMAL_42COLS" | "THERMAL_56COLS";

export interface PrintContent {
  title: string;
  paperType: PaperType;
  /** Base64. */
  data: string;
  base64PDF?: string | undefined;
}

/** A document that a screen shows, prints and mails. */
export interface Receipt extends SlideDocument {
  type: "PDF" | "DUMMY";
  /** The PDF as it came, even if it can't be shown. */
  base64?: string | undefined;
  printContents: PrintContent[];
  printed: boolean;
}

/** Makes a receipt. Without a readable PDF it can still be printed. */
export function receipt(
  { logService }: App,
  pdf: string | undefined,
  printContents: PrintContent[],
): Receipt {
  if (typeof pdf !== "string" || !pdf.trim()) return { type: "DUMMY", printContents, printed: false };
  try {
    const data = Uint8Array.from(atob(pdf), (character) => character.charCodeAt(0));
    return { type: "PDF", base64: pdf, data, printContents, printed: false };
  } catch (failure) {
    logService.error(failure);
    // The document is private: the log gets only its beginning.
    logService.error(`failed to parse pdf base64:\n${pdf.slice(0, 40)}… (${pdf.length} caracteres)`);
    return { type: "DUMMY", base64: pdf, printContents, printed: false };
  }
}

/** Makes one receipt for each title, in the order in which the titles first appear. */
export function receiptsByTitle(
  app: App,
  printData: PrintData[] | undefined,
  pdfOf = (first: PrintContent) => first.base64PDF,
): Receipt[] {
  const byTitle = new Map<string, PrintContent[]>();
  for (const content of contentsOf(printData)) {
    const contents = byTitle.get(content.title) ?? [];
    byTitle.set(content.title, [...contents, content]);
  }
  return [...byTitle.values()].map((contents) => receipt(app, pdfOf(contents[0] as PrintContent), contents));
}

/** Makes one receipt of a whole answer. */
export function receiptOfAnswer(
  app: App,
  { printData, pdfDocumentBase64PrintData }: PrintableAnswer,
): Receipt {
  return receipt(app, pdfDocumentBase64PrintData, contentsOf(printData));
}

export interface PrintableAnswer {
  printData?: PrintData[];
  /** All documents as one PDF. */
  pdfDocumentBase64PrintData?: string;
}

/**
 * Reads the printable contents of an answer. Unreadable ones count as none, because the payment is made in any case.
 */
function contentsOf(printData: PrintData[] | undefined): PrintContent[] {
  if (!Array.isArray(printData)) return [];
  return printData
    .filter(Boolean)
    .map(({ base64PDF, base64PrintData: data, documentTitle: title, paperType }) => {
      return { title, paperType, data, base64PDF };
    });
}

/** The attachments for an e-mail: every receipt with a PDF, even an unreadable one. */
export function attachmentsOf(receipts: Receipt[]): Attachment[] {
  return receipts.flatMap(({ base64, printContents: [first] }) =>
    base64 ? new Attachment(base64, `${first?.title ?? "Comprovante"}.pdf`) : [],
  );
}
