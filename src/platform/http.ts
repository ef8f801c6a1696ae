/** One exchange with a server, as it goes over the wire. */
export interface WireRequest {
  method: string;
  url: string;
  headers: Record<string, string>;
  body?: string | undefined;
  /** Text when it is absent; JSON too comes as text, whose signature can be checked. */
  responseType?: "arraybuffer" | "blob" | "json" | undefined;
}

/** How an exchange ended. Only "answer" carries something from the server; after "timeout" nobody waits for it any more. */
export type WireResult =
  | { kind: "answer"; status: number; statusText: string; headers: Record<string, string>; body: unknown }
  | { kind: "error" }
  | { kind: "timeout" }
  | { kind: "abort" };

export interface HttpWire {
  /** Never fails: a lost connection is a result like any other. The signal aborts the exchange. */
  send(request: WireRequest, signal?: AbortSignal): Promise<WireResult>;
}

/** Everything else is a file of the app itself, or a server that does not know us. */
export function isBackOffice(url: string): boolean {
  return /^http.*\/quor-webservices/.test(url);
}

/** Whether this build speaks to the back office only over the shell's client, which trusts pinned certificates alone. */
export function isPinning(): boolean {
  return import.meta.env.VITE_SSLP === "true";
}
