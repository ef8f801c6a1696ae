/** A request to a server, as it is sent. */
export interface WireRequest {
  method: string;
  url: string;
  headers: Record<string, string>;
  body?: string | undefined;
  /**
   * The form in which the answer's body is returned; text by default. JSON is returned as text, too, so that its
   * signature can be checked.
   */
  responseType?: "arraybuffer" | "blob" | "json" | undefined;
}

/**
 * How a request ended. Only "answer" holds something from the server. After "timeout" nobody waits for an answer any
 * more.
 */
export type WireResult =
  | { kind: "answer"; status: number; statusText: string; headers: Record<string, string>; body: unknown }
  | { kind: "error" }
  | { kind: "timeout" }
  | { kind: "abort" };

export interface HttpWire {
  /** Never fails: a lost connection is a result like any other. The signal aborts the exchange. */
  send(request: WireRequest, signal?: AbortSignal): Promise<WireResult>;
}

/** Whether the address belongs to the back office. Others belong to files of the app itself or to foreign servers. */
export function isBackOffice(url: string): boolean {
  return /^http.*\/quor-webservices/.test(url);
}

/** Whether this build calls the back office only through the shell's client, which trusts no certificates but its own. */
export function isPinning(): boolean {
  return import.meta.env.VITE_SSLP === "true";
}
