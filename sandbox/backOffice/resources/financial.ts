import type { BackOffice } from "../BackOffice";
import type { Routes } from "../calls";

/** The money in the operators' drawers, and the documents of orders. */
export function financial(routes: Routes, office: BackOffice): void {
  const balances = () => {
    const lastUpdate = office.clock.now().toISOString();
    return office.data.balances.map((balance) => ({ ...balance, lastUpdate }));
  };

  routes.post("/v1/financial/balance/store", (call) => call.json({ balances: balances() }));
  routes.post("/v1/financial/balance/operator", (call) =>
    call.json({ balances: balances().filter((each) => each.operatorCode === call.var.user?.id) }),
  );

  routes.post("/v1/orders/financial/payment/generic", (call) => call.json({ data: [] }));
  routes.post("/v1/orders/financial/serviceitem/process", (call) => call.json({ data: [] }));
}
