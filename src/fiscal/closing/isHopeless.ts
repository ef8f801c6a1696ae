import { isRefusal, statusOf } from "../../foundation/failures";
import type { Closing } from "../ClosingService";

/**
 * Whether the app stops trying to close a resumed operation: the back office was reached, and refuses. Otherwise nobody
 * could ever sell here again. After an error of the server itself there is one more attempt.
 */
export function isHopeless(closing: Closing, failure: unknown): boolean {
  if (!closing._isResumed) return false;
  const isBrokenDown = closing._isLastTry === true && Number(statusOf(failure)) >= 500;
  closing._isLastTry = true;
  return isRefusal(failure) || isBrokenDown;
}
