import type { Routes } from "../calls";

/** Services sold beside products. */
export function services(routes: Routes): void {
  routes.post("/v1/warranty/search", (call) => call.json({ services: [] }));

  // Recharges and gift cards that were authorised and are not wanted any more.
  routes.post("/v1/services-integration/undo", (call) => call.json({}));
  routes.post("/v1/services-integration/undo-authorization", (call) => call.json({}));
}
