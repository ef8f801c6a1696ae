import { isRefusal, statusOf } from "../../foundation/failures";
import type { Closing } from "../ClosingService";

/**
 * Whether an operation that was taken up again is left as it is: the back office was reached, and doesn't do what it is
 * asked to. Nobody could ever sell here again otherwise. What broke down there is tried once more before.
 */
export function isHopeless(closing: Closing, failure: unknown): boolean {
  if (!closing._isResumed) return false;
  const isBrokenDown = closing._isLastTry === true && Number(statusOf(failure)) >= 500;
  closing._isLastTry = true;
  return isRefusal(failure) || isBrokenDown;
}
