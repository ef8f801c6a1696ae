import type { Routes } from "../calls";

/** Services sold beside products. */
export function services(routes: Routes): void {
  routes.post("/v1/warranty/search", (call) => call.json({ services: [] }));
}
