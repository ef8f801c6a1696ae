import type { Routes } from "../calls";

/** Notices of what happens on the terminals; nobody answers them. */
export function audit(routes: Routes): void {
  for (const notice of ["/app-started", "/v1/telemetry/track-metric"])
    routes.post(notice, (call) => call.json({}));
}
