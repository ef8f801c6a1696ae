import type { App } from "../app";
import type { Text } from "../shell/text";

/** In milliseconds. The request for the service may still be on its way, and its undo is then refused at first. */
const REFUSAL_LIMIT = 60_000;

/** A service whose undo was refused. */
export interface Refused {
  _refusedSince?: number;
  _isTold?: boolean;
}

/**
 * Tells the operator what to do about a service that stays although its undo was asked for. Returns whether he has read
 * it. Until then the undo must be repeated.
 */
export async function leaveToOperator(app: App, refused: Refused, advice: Text): Promise<boolean> {
  const now = app.platform.clock.now().getTime();
  refused._refusedSince ??= now;
  if (refused._isTold || now - refused._refusedSince < REFUSAL_LIMIT) return false;
  refused._isTold = true;
  refused._isTold = await app.alertService.isWarningRead(advice);
  return refused._isTold;
}
