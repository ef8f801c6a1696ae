import type { BackOffice } from "../BackOffice";
import type { Routes } from "../calls";

/** Gives a terminal its settings, and its first sale number. */
export function configuration(routes: Routes, office: BackOffice): void {
  routes.get("/status", (call) => call.json({}));
  routes.get("/v1/configuration/app-config", (call) => call.json(parameterList(office)));

  routes.post("/v1/nsu/next", (call) => {
    const { storeInfo, terminalNumber } = call.var.body;
    const terminal = `${Number(storeInfo.storeNumber)}/${Number(terminalNumber)}`;
    const nsu = (office.data.nsu[terminal] ?? 99) + 1;
    office.data.nsu[terminal] = nsu;
    return call.json({ nsu });
  });
}

export function parameterList(office: BackOffice): { fqdn: string; value: unknown }[] {
  return Object.entries(office.data.settings).map(([fqdn, value]) => ({ fqdn, value }));
}
