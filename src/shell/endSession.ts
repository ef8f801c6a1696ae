import type { App } from "../app";
import { within } from "../platform/clock";

/** In milliseconds. The session ends whatever the back office says to it, and the next operator doesn't wait longer. */
export const LONGEST_FAREWELL = 5000;

/**
 * Ends the session at once, whatever stands open, and gives back what the sale holds. Goes on to its end whatever fails,
 * because the operator can do nothing on a halted screen. `report` returns true when the back office has ended the
 * session itself.
 */
export async function endSession(app: App, overlay: string, report = async () => false): Promise<void> {
  const { barcodeService, busy, closingService, screens } = app;
  closingService.suspend();
  screens.halt();
  barcodeService.cancel();
  await busy.during(overlay, () => giveBack(app, report));
}

async function giveBack(app: App, report: () => Promise<boolean>): Promise<void> {
  const { eftService, paymentService, userService } = app;
  // The notice of the returned payments may stay unread for long. The goods are given back without waiting for that.
  const goods = userService.giveBackGoods();
  await attempt(app, () => eftService.finalizeTransaction());
  await attempt(app, () => paymentService.cancel(true));
  await goods;
  const isOver = await within(app.platform.clock, LONGEST_FAREWELL, attempt(app, report));
  await userService.logout(!isOver);
}

/** Returns the result of a step; undefined when it fails. */
async function attempt<T>({ logService }: App, step: () => Promise<T>): Promise<T | undefined> {
  try {
    return await step();
  } catch (failure) {
    logService.error("Falha ao encerrar a sessão", failure);
    return undefined;
  }
}
