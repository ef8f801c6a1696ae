import type { SalePayment } from "../../../src/payment/SalePayment";
import type { BackOffice } from "../BackOffice";
import type { Routes } from "../calls";
import { settle } from "../payments";

/** Payments by the store's own card: alone where it has a provider of its own, else with the whole sale. */
export function storeCards(routes: Routes, office: BackOffice): void {
  for (const what of ["confirm", "undo"] as const) {
    routes.post(`/v1/privatelabel/payment/${what}`, (call) =>
      settle(call, office, what, "privatelabel", call.var.body.paymentAuthorizationCode),
    );
    routes.post(`/v1/customer/${what}`, (call) => {
      const payments: SalePayment[] = call.var.body.sale.salePayments;
      const byCard = payments.find(({ type }) => type === "SalePrivateLabelPayment");
      return settle(call, office, what, "privatelabel", byCard?.paymentAuthorizationNSU);
    });
  }
}
