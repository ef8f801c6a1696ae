import { type HttpWire, isBackOffice, isPinning, type WireRequest, type WireResult } from "../http";

/** As much of the page's `fetch` as requests need. */
export type Fetch = (url: string, request: RequestInit) => Promise<Response>;

/** Sends requests with the page's own `fetch`. */
export const fetchWire = wireOver(async (url, request) => {
  if (isPinning() && isBackOffice(url)) throw new Error("The page trusts other certificates, too");
  return fetch(url, request);
});

/** Sends requests with any function that answers as `fetch` does, whether or not it heeds the signal. */
export function wireOver(fetch: Fetch): HttpWire {
  return wireBy((request, signal) => exchange(fetch, request, signal));
}

/** Sends requests with any function. When that one fails, the request has ended without an answer. */
export function wireBy(exchange: (...sent: Parameters<HttpWire["send"]>) => Promise<WireResult>): HttpWire {
  return {
    async send(request, signal) {
      try {
        return await Promise.race([exchange(request, signal), aborted(signal)]);
      } catch {
        return { kind: signal?.aborted ? "abort" : "error" };
      }
    },
  };
}

async function exchange(fetch: Fetch, request: WireRequest, signal?: AbortSignal): Promise<WireResult> {
  const { method, url, headers, body = null, responseType } = request;
  const answer = await fetch(url, { method, headers, body, signal: signal ?? null });
  return {
    kind: "answer",
    status: answer.status,
    statusText: answer.statusText,
    headers: Object.fromEntries(answer.headers),
    body: await content(answer, answer.ok ? responseType : undefined),
  };
}

/** The answer's body in the form that was asked for. For a refusal leave out the type: its body is a text. */
export function content(answer: Response, type: WireRequest["responseType"]): Promise<unknown> {
  if (type === "arraybuffer") return answer.arrayBuffer();
  return type === "blob" ? answer.blob() : answer.text();
}

function aborted(signal?: AbortSignal): Promise<never> {
  return new Promise((_, reject) => signal?.addEventListener("abort", reject));
}
