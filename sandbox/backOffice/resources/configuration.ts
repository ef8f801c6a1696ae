import type { Digits } from "../../../src/foundation/BaseConfig";
import type { BackOffice } from "../BackOffice";
import { type Routes, sameNumber } from "../calls";
import { dayOf } from "../days";

/** Gives a terminal its settings, and the number after which its sales go on. */
export function configuration(routes: Routes, office: BackOffice): void {
  routes.get("/status", (call) => call.json({}));
  routes.get("/v1/configuration/app-config", (call) => call.json(parameterList(office)));

  routes.post("/v1/nsu/next", (call) => {
    const { storeInfo, terminalNumber } = call.var.body;
    return call.json({ nsu: lastNumber(office, storeInfo.storeNumber, terminalNumber) });
  });
}

export function parameterList(office: BackOffice): { fqdn: string; value: unknown }[] {
  return Object.entries(office.data.settings).map(([fqdn, value]) => ({ fqdn, value }));
}

/** The last number under which this terminal has sent something today. Without any, the one before the first. */
function lastNumber({ clock, data }: BackOffice, storeNumber: Digits, terminal: Digits): number {
  const used = [
    ...data.sales.map((sold) => ({ ...sold, terminalNumber: sold.terminal })),
    ...data.orders.map((order) => ({ ...order, date: order.orderDate })),
    ...data.billPayments.map((payment) => payment.data.transactionKey),
    ...data.cashFloats,
  ].filter(
    (each) =>
      sameNumber(each.storeNumber, storeNumber) &&
      sameNumber(each.terminalNumber, terminal) &&
      each.date &&
      dayOf(each.date) === dayOf(clock.now()),
  );
  return Math.max(99, ...used.map(({ nsu }) => Number(nsu ?? 0)));
}
