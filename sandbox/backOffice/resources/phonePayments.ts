import type { BackOffice } from "../BackOffice";
import type { Routes } from "../calls";
import { settle } from "../payments";

/** What customers pay on their own phones: with a wallet, or through a link. */
export function phonePayments(routes: Routes, office: BackOffice): void {
  const unknown = { provider: { name: "QR_QUOR", code: "1000" } };
  for (const what of ["confirm", "undo"] as const)
    routes.post(`/v1/e-wallet/${what}-payment`, (call) =>
      settle(call, office, what, "e-wallet", call.var.body.paymentId, unknown),
    );

  // Whoever asks for a link's payments has taken them into a sale.
  routes.get("/v1/paymentlink/transaction", (call) =>
    settle(call, office, "confirm", "paymentlink", call.req.query("orderNumber")),
  );
  routes.post("/v1/paymentlink/undo-checkout", (call) =>
    settle(call, office, "undo", "paymentlink", call.var.body.orderNumber),
  );
}
