import type { Routes } from "../calls";

/** Takes notices of what happens on the terminals. Nothing comes of them. */
export function audit(routes: Routes): void {
  for (const notice of ["/app-started", "/v1/telemetry/track-metric"])
    routes.post(notice, (call) => call.json({}));
}
