import type { App } from "../../app";
import { isNothingLeft, statusOf } from "../../foundation/failures";

/**
 * Waits for an undo. Where it isn't sure that anything was granted, a refusal counts as done, and the log tells `what`
 * was not undone.
 */
export async function undone(
  { logService }: App,
  undo: Promise<void>,
  isUnsure: boolean,
  what: string,
): Promise<void> {
  try {
    await undo;
  } catch (failure) {
    if (!isUnsure || !isNothingLeft(failure)) throw failure;
    logService.info(`Desfazimento do ${what} devido ao Status HTTP '${statusOf(failure)}'`);
  }
}
