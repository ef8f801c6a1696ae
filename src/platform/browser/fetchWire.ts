import type { HttpWire, WireRequest } from "../http";

/** Server exchanges over the page's own client. */
export const fetchWire: HttpWire = {
  async send(request, signal) {
    try {
      const { method, headers } = request;
      const answer = await fetch(request.url, {
        method,
        headers,
        body: request.body ?? null,
        signal: signal ?? null,
      });
      return {
        kind: "answer",
        status: answer.status,
        statusText: answer.statusText,
        headers: Object.fromEntries(answer.headers),
        body: await bodyOf(answer, request.responseType),
      };
    } catch {
      return { kind: signal?.aborted ? "abort" : "error" };
    }
  },
};

/** The body in the form that was asked for. */
export async function bodyOf(answer: Response, type: WireRequest["responseType"]): Promise<unknown> {
  if (type === "arraybuffer") return answer.arrayBuffer();
  if (type === "blob") return answer.blob();
  if (type === "json") return answer.json().catch(() => null);
  return answer.text();
}
