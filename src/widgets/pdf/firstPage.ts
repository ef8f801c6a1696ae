import {
  GlobalWorkerOptions,
  getDocument,
  type PDFPageProxy,
  PDFWorker,
} from "pdfjs-dist/legacy/build/pdf.mjs";
import "./pdfNeeds";
import worker from "./pdfWorker?worker&url";

GlobalWorkerOptions.workerSrc = worker;

/** One reader for all PDFs, because it takes long to start. */
export const reader = new PDFWorker();

/** Draws the first page of a PDF, with this width or its own, and returns the address of the picture. */
export async function firstPage(file: Uint8Array | undefined, width?: number): Promise<string> {
  if (!file) throw new Error("Documento sem conteúdo");
  // The reader keeps the data that it gets, so it gets a copy.
  const reading = getDocument({ data: file.slice(), worker: reader });
  try {
    return await pictureOf(await (await reading.promise).getPage(1), width);
  } finally {
    await reading.destroy();
  }
}

export async function pictureOf(page: PDFPageProxy, width?: number): Promise<string> {
  const ownWidth = page.getViewport({ scale: 1 }).width;
  // Sharp enough to read, but small enough that a long receipt fits into the memory of a small device.
  const sharpness = Math.min(window.devicePixelRatio, 2);
  const viewport = page.getViewport({ scale: ((width ?? ownWidth) / ownWidth) * sharpness });
  const canvas = document.createElement("canvas");
  canvas.width = viewport.width;
  canvas.height = viewport.height;
  await page.render({ canvas, viewport }).promise;
  return canvas.toDataURL();
}
