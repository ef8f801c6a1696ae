import {
  GlobalWorkerOptions,
  getDocument,
  type PDFPageProxy,
  PDFWorker,
} from "pdfjs-dist/legacy/build/pdf.mjs";
import "./pdfNeeds";
import worker from "./pdfWorker?worker&url";

GlobalWorkerOptions.workerSrc = worker;

/** One for all PDFs: it takes long to start. */
export const reader = new PDFWorker();

/** Draws the first page of a PDF, as wide as asked or in its own size, and gives the address of the picture. */
export async function firstPage(file: Uint8Array | undefined, width?: number): Promise<string> {
  if (!file) throw new Error("Documento sem conteúdo");
  // The reader keeps what it is given: it gets a copy.
  const reading = getDocument({ data: file.slice(), worker: reader });
  try {
    return await pictureOf(await (await reading.promise).getPage(1), width);
  } finally {
    await reading.destroy();
  }
}

export async function pictureOf(page: PDFPageProxy, width?: number): Promise<string> {
  const ownWidth = page.getViewport({ scale: 1 }).width;
  // Sharp enough to read; a long receipt must still fit into a small device's memory.
  const sharpness = Math.min(window.devicePixelRatio, 2);
  const viewport = page.getViewport({ scale: ((width ?? ownWidth) / ownWidth) * sharpness });
  const canvas = document.createElement("canvas");
  canvas.width = viewport.width;
  canvas.height = viewport.height;
  await page.render({ canvas, viewport }).promise;
  return canvas.toDataURL();
}
