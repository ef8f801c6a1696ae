import type { Routes } from "../calls";

/** Recharges and gift cards that were authorised and are not wanted any more. */
export function services(routes: Routes): void {
  routes.post("/v1/services-integration/undo", (call) => call.json({}));
  routes.post("/v1/services-integration/undo-authorization", (call) => call.json({}));
}
