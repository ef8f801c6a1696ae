import { getDocument } from "pdfjs-dist/legacy/build/pdf.mjs";
import { pictureOf, reader } from "../../src/widgets/pdf/firstPage";

/** Every page of a PDF, as the address of its picture. */
export async function sheetsOf(data: Uint8Array): Promise<string[]> {
  const reading = getDocument({ data, worker: reader });
  const file = await reading.promise;
  const sheets: string[] = [];
  for (let number = 1; number <= file.numPages; number++)
    sheets.push(await pictureOf(await file.getPage(number)));
  await reading.destroy();
  return sheets;
}
