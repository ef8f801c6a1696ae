import type { HttpRequest, HttpResponse } from "../foundation/HttpService";

/** A provider's answer that says no. It may have no text for the operator. */
export class Refusal extends Error {
  /** As of a call that was refused, so that the same is known of it. */
  readonly status = 409;
  readonly config: HttpRequest;

  constructor({ config, data }: HttpResponse<{ message?: string } | null>) {
    super(data?.message ?? "");
    this.config = config;
  }
}

/** For an answer that grants nothing. Without a `word` of the provider nobody knows whether the money was taken. */
export function refusalIn(response: HttpResponse<{ message?: string } | null>, word?: string): unknown {
  return word || response.data?.message ? new Refusal(response) : response;
}
