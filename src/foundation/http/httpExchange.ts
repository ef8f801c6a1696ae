import type { App } from "../../app";
import { isBackOffice, isPinning, type WireRequest, type WireResult } from "../../platform/http";
import type { HttpRequest } from "../HttpService";

const MOST_RETRIES = 4;

/**
 * Sends a call and waits for its result. When the connection is lost before any answer, the call is sent again at once,
 * within the same time limit. Its body stays the same, because the server may already have received it.
 */
export async function exchange(app: App, request: HttpRequest, wire: WireRequest): Promise<WireResult> {
  const { clock, http } = app.platform;
  const deadline = clock.now().getTime() + (request.timeout || Number.POSITIVE_INFINITY);
  const abort = new AbortController();
  const timeUp = () => {
    request.timedOut = true;
    abort.abort();
  };
  const stopTimer = request.timeout ? clock.after(request.timeout, timeUp) : () => {};
  request.signal?.addEventListener("abort", () => abort.abort());

  if (isPinning() && isBackOffice(wire.url)) app.logService.info("Executing SSL pinning call...");
  for (let retryCount = 0; ; retryCount++) {
    const result = await http.send(wire, abort.signal);
    if (result.kind === "timeout") request.timedOut = true;
    const canRetry = wire.url.startsWith("http") && !request.once && retryCount < MOST_RETRIES;
    if (result.kind !== "error" || !canRetry || clock.now().getTime() >= deadline) {
      stopTimer();
      return result;
    }
    request.resent = true;
    app.logService.info(`Failed HTTP request, retrying... retryCount: ${retryCount}`);
  }
}
