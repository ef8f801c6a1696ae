import type { App } from "../../app";
import type { HttpResponse } from "../../foundation/HttpService";

/** So a provider refuses to undo what it has not granted. */
const NOTHING_TO_UNDO = [400, 402, 403, 409];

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
    const { status } = failure as HttpResponse;
    if (!isUnsure || !NOTHING_TO_UNDO.includes(status)) throw failure;
    logService.info(`Desfazimento do ${what} devido ao Status HTTP '${status}'`);
  }
}
