import type { App } from "../app";
import { piecesOf } from "../foundation/values";
import type { Visit } from "../shell/Visit";
import type { PastReceipt } from "./ReprintService";

/** The ways to find a receipt. */
const ways = ["DOCUMENT", "NSU", "LAST_TERMINAL_TRANSACTIONS", "LAST_STORE_TRANSACTIONS"] as const;
export type ReprintOption = (typeof ways)[number];

/** Opens the menu of the store's ways to find a receipt, or the search itself when there is no choice. */
export async function openReprint({ configService, utilService }: App): Promise<void> {
  const { reprint_options } = configService.config.business;
  const offered = piecesOf((reprint_options ?? "").toUpperCase(), ";");
  const options = ways.filter((way) => offered.includes(way));
  const [option] = options;
  if (options.length > 1 || option?.startsWith("LAST"))
    await utilService.navigateForward("calderine.reprintoptions", { options });
  else await utilService.navigateForward("calderine.reprintsearch", { option });
}

interface ReceiptsWanted {
  /** Covers the screen until there is an answer. */
  waiting: string;
  search(): Promise<{ receipts?: PastReceipt[] }>;
  /** The text for the log. */
  found(count: number): string;
}

/** Searches receipts and shows them. When there are none, tells the operator why. */
export async function showReceipts(
  { alertService, busy, logService, utilService }: App,
  visit: Visit,
  { found, search, waiting }: ReceiptsWanted,
): Promise<void> {
  try {
    const { receipts } = await visit.here(busy.during(waiting, search));
    if (!receipts?.length)
      throw new Error("Não há cupons disponíveis para reimpressão com os dados pesquisados!");
    logService.info(found(receipts.length));
    await utilService.navigateForward("calderine.reprintreceiptlist", { receipts });
  } catch (failure) {
    alertService.restError(failure, "Não foi possível consultar os cupons.");
  }
}
