import { expect, test } from "vitest";
import { signedIn } from "../../../sandbox/sale";
import type { SalesIntegrationResult } from "../NFCeService";
import { saleToClose } from "./sale";
import { saleReceipts } from "./saleReceipts";

const pdf = btoa("%PDF-1.4");
const part = (documentTitle: string, paperType = "THERMAL_42COLS" as const) => ({
  documentTitle,
  paperType,
  base64PrintData: btoa(documentTitle),
});

test.each<[string, SalesIntegrationResult, string[]]>([
  ["only the note as a PDF", { nfceResponse: { danfe: pdf } }, ["PDF with 0 parts"]],
  [
    "parts with two titles, and one PDF for all",
    {
      printData: [part("Comprovante"), part("Comprovante"), part("Troca 1")],
      pdfDocumentBase64PrintData: pdf,
    },
    ["PDF with 2 parts", "DUMMY with 1 parts"],
  ],
  [
    "a PDF for each of two titles, and none for the third",
    {
      printData: [
        { ...part("Reserva"), base64PDF: pdf },
        { ...part("Entrega"), base64PDF: pdf },
        part("Troca 1"),
      ],
    },
    ["PDF with 1 parts", "PDF with 1 parts"],
  ],
  ["nothing to print", {}, ["DUMMY with 0 parts"]],
])("an answer that has %s gives all of its receipts", async (_, answer, expected) => {
  const { app } = await signedIn();
  const receipts = saleReceipts(app, { ...saleToClose(app), answer });
  expect(receipts.map(({ printContents, type }) => `${type} with ${printContents.length} parts`)).toEqual(
    expected,
  );
});
