import type { App } from "../app";
import { nextSale } from "../fiscal/nextSale";
import type { ReturnResult } from "./Transaction";

/** Where a return ends: its document, or the next sale where there is none. */
export async function showDocument(
  app: App,
  result: ReturnResult | undefined,
  documentTitle: string,
): Promise<void> {
  if (!result) return nextSale(app);
  const { pdf, printContents } = result;
  await app.utilService.navigateWithoutHistory("calderine.couponview", { pdf, printContents, documentTitle });
}
