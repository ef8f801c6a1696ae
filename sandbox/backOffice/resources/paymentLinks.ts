import type { BackOffice } from "../BackOffice";
import type { Routes } from "../calls";
import { settle } from "../payments";

/** What customers pay through a link. */
export function paymentLinks(routes: Routes, office: BackOffice): void {
  // Whoever asks for a link's payments has taken them into a sale.
  routes.get("/v1/paymentlink/transaction", (call) =>
    settle(call, office, "confirm", "paymentlink", call.req.query("orderNumber")),
  );
  routes.post("/v1/paymentlink/undo-checkout", (call) =>
    settle(call, office, "undo", "paymentlink", call.var.body.orderNumber),
  );
}
