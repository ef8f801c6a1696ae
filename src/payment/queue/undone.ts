import type { App } from "../../app";
import { isNothingLeft, statusOf } from "../../foundation/failures";

export const REFUSED = Symbol("refused");

/**
 * Waits for an undo. With `isUnsure` nobody knows whether the payment was granted. Then a refusal counts as done: this
 * returns `REFUSED`, and the log says that `what` was not undone.
 */
export async function undone(
  { logService }: App,
  undo: Promise<void>,
  isUnsure: boolean,
  what: string,
): Promise<typeof REFUSED | undefined> {
  try {
    await undo;
    return undefined;
  } catch (failure) {
    // A back office that has never heard of the attempt may answer that it doesn't exist.
    const isOver = isNothingLeft(failure) || statusOf(failure) === 404;
    if (!isUnsure || !isOver) throw failure;
    logService.info(`Desfazimento do ${what} devido ao Status HTTP '${statusOf(failure)}'`);
    return REFUSED;
  }
}
