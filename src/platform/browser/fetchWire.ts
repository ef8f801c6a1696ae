import type { HttpWire, WireRequest } from "../http";

/** Server exchanges over the page's own client. */
export const fetchWire = wireOver((url, request) => fetch(url, request));

/** Server exchanges over anything that answers as the page's client does. */
export function wireOver(fetch: (url: string, request: RequestInit) => Promise<Response>): HttpWire {
  return {
    async send({ method, url, headers, body, responseType }, signal) {
      try {
        const answer = await fetch(url, { method, headers, body: body ?? null, signal: signal ?? null });
        return {
          kind: "answer",
          status: answer.status,
          statusText: answer.statusText,
          headers: Object.fromEntries(answer.headers),
          body: await bodyOf(answer, responseType),
        };
      } catch {
        return { kind: signal?.aborted ? "abort" : "error" };
      }
    },
  };
}

/** The body in the form that was asked for. Files are only files when all went well: a refusal is a text. */
async function bodyOf(answer: Response, type: WireRequest["responseType"]): Promise<unknown> {
  if (type === "json") return answer.json().catch(() => null);
  if (answer.ok && type === "arraybuffer") return answer.arrayBuffer();
  if (answer.ok && type === "blob") return answer.blob();
  return answer.text();
}
