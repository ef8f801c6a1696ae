import type { App } from "../app";
import { nextSale } from "../fiscal/nextSale";
import type { DonationAnswer } from "./DonationService";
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

/** The same for a donation, which has its receipt although there may be nothing to look at. */
export async function showDonation({ utilService }: App, answer: DonationAnswer | null): Promise<void> {
  const { pdf, printContents } = answer ?? {};
  await utilService.navigateWithoutHistory("calderine.couponview", {
    pdf: pdf || " ",
    printContents: printContents ?? [],
    documentTitle: "donation",
    showPdf: Boolean(pdf),
  });
}
