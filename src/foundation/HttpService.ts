import type { App } from "../app";

export type Method = "GET" | "POST" | "PUT" | "PATCH" | "DELETE";

/** A server call on its way, and the `config` of its answer or failure. */
export interface HttpRequest {
  method: Method;
  url: string;
  headers: Record<string, string>;
  /** The query of a GET. */
  params?: Record<string, unknown> | undefined;
  /** The body of everything else. */
  data?: unknown;
  /** In milliseconds. */
  timeout?: number | undefined;
  transformRequest?: ((body: unknown) => string) | undefined;
  transformResponse?: ((body: unknown) => unknown) | undefined;
  responseType?: "text" | "json" | "blob" | "arraybuffer" | undefined;
  timedOut?: boolean;
  /** The operator has left the screen that asked: its failure handlers stay silent. */
  responseCanceled?: boolean;
}

/** An answer, and the form of every failure of an exchange (status -1 when no answer came). */
export interface HttpResponse<T = unknown> {
  data: T;
  status: number;
  statusText: string;
  headers: (name: string) => string | undefined;
  config: HttpRequest;
}

export interface HttpRequestOptions {
  timeout?: number;
  responseType?: HttpRequest["responseType"];
  /** Deliver the whole answer record instead of its `data`. */
  returnResponse?: boolean;
  transformRequest?: (body: unknown) => string;
  transformResponse?: (body: unknown) => unknown;
}

/** The one entry point of every server call. */
export class HttpService {
  /** Calls handed to the network and not yet settled, in the order sent. */
  readonly requestsInFlight: HttpRequest[] = [];

  constructor(protected readonly app: App) {}

  /**
   * `params` is the query of a GET and the body of everything else. The handler runs before the result
   * settles with the same value.
   */
  async send<T = unknown>(
    _method: Method,
    _url: string,
    _headers?: Record<string, string> | null,
    _params?: unknown,
    _onSuccess?: ((result: T) => void) | null,
    _onError?: ((failure: HttpResponse) => void) | null,
    _options?: HttpRequestOptions | null,
  ): Promise<T> {
    throw new Error("not built yet");
  }

  /** Where the back office is, read anew at every call. */
  get backOffice(): string {
    const { host, port, secure } = this.app.configService.config.quorwebservices;
    return `${secure ? "https" : "http"}://${host}:${port}/quor-webservices`;
  }
}
