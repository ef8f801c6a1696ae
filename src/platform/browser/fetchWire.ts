import { type HttpWire, isBackOffice, isPinning, type WireRequest, type WireResult } from "../http";

/** A server, as the page asks it. */
export type Fetch = (url: string, request: RequestInit) => Promise<Response>;

/** Server exchanges over the page's own client. */
export const fetchWire = wireOver(async (url, request) => {
  if (isPinning() && isBackOffice(url)) throw new Error("The page trusts other certificates, too");
  return fetch(url, request);
});

/** Server exchanges over anything that answers as the page's client does, whether or not it heeds the signal. */
export function wireOver(fetch: Fetch): HttpWire {
  return wireBy((request, signal) => exchange(fetch, request, signal));
}

/** The same by any other way; one that fails has brought no answer. */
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

/** Files are only files when all went well: a refusal is a text. */
export function content(answer: Response, type: WireRequest["responseType"]): Promise<unknown> {
  if (type === "arraybuffer") return answer.arrayBuffer();
  return type === "blob" ? answer.blob() : answer.text();
}

function aborted(signal?: AbortSignal): Promise<never> {
  return new Promise((_, reject) => signal?.addEventListener("abort", reject));
}
