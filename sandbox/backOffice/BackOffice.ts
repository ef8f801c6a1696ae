import { Hono } from "hono";

/** The back office of the stand-in world. The same handlers answer over a socket and in the same process. */
export class BackOffice {
  readonly routes = new Hono();

  fetch = (request: Request): Response | Promise<Response> => this.routes.fetch(request);
}
