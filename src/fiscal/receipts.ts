import type { App } from "../app";
import { Attachment } from "../foundation/MailService";
import type { SlideDocument } from "../widgets/DocumentSlides";

/** A document, or a part of one, as the back office has made it for one kind of paper. */
export interface PrintData {
  /** Those with the same title are one document. */
  documentTitle: string;
  paperType: PaperType;
  /** A PDF for sheets, text in the printers' own form for rolls. */
  base64PrintData: string;
  /** The document to look at. */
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

/** What a screen shows, prints and mails. */
export interface Receipt extends SlideDocument {
  type: "PDF" | "DUMMY";
  /** The PDF as it came, also when it can't be shown. */
  base64?: string | undefined;
  printContents: PrintContent[];
  printed: boolean;
}

/** Without a PDF, or with one that can't be read, it can still be printed. */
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
    // It is the customer's: the log needs no more than its beginning.
    logService.error(`failed to parse pdf base64:\n${pdf.slice(0, 40)}… (${pdf.length} caracteres)`);
    return { type: "DUMMY", base64: pdf, printContents, printed: false };
  }
}

/** One for each title, in the order in which they first appear. */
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

/** One for a whole answer. */
export function receiptOfAnswer(
  app: App,
  { printData, pdfDocumentBase64PrintData }: PrintableAnswer,
): Receipt {
  return receipt(app, pdfDocumentBase64PrintData, contentsOf(printData));
}

export interface PrintableAnswer {
  printData?: PrintData[];
  /** Everything as one PDF. */
  pdfDocumentBase64PrintData?: string;
}

/** What was paid is paid: an answer whose receipts can't be read has none. */
function contentsOf(printData: PrintData[] | undefined): PrintContent[] {
  if (!Array.isArray(printData)) return [];
  return printData
    .filter(Boolean)
    .map(({ base64PDF, base64PrintData: data, documentTitle: title, paperType }) => {
      return { title, paperType, data, base64PDF };
    });
}

/** As they travel with an e-mail: each that has a PDF, readable or not. */
export function attachmentsOf(receipts: Receipt[]): Attachment[] {
  return receipts.flatMap(({ base64, printContents: [first] }) =>
    base64 ? new Attachment(base64, `${first?.title ?? "Comprovante"}.pdf`) : [],
  );
}
