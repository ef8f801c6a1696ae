import type { HttpRequest, HttpResponse } from "../foundation/HttpService";

/** The provider has answered with a refusal. It may have no text for the operator. */
export class Refusal extends Error {
  /** The status of a refused call, so that this counts as a refusal everywhere. */
  readonly status = 409;
  readonly config: HttpRequest;

  constructor({ config, data }: HttpResponse<{ message?: string } | null>) {
    super(data?.message ?? "");
    this.config = config;
  }
}

/**
 * The failure for an answer that grants nothing. Without a text of the provider nobody knows whether it has taken the
 * money.
 */
export function refusalIn(response: HttpResponse<{ message?: string } | null>, word?: string): unknown {
  return word || response.data?.message ? new Refusal(response) : response;
}
