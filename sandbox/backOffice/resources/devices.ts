import type { BackOffice } from "../BackOffice";
import { type Routes, refusal, sameNumber } from "../calls";

export function devices(routes: Routes, office: BackOffice): void {
  const store = (number: unknown) => office.data.stores.find((each) => sameNumber(each.number, number));

  routes.post("/v1/devices/register", (call) => {
    const { uid, storeNumber } = call.var.body;
    if (!uid) return refusal(call, 400, "Dispositivo sem identificação.");
    const found = store(storeNumber);
    if (!found) return refusal(call, 404, `Loja ${storeNumber} não encontrada.`);
    const { terminals, stock, ...record } = found;
    return call.json({
      companyNumber: office.data.companyNumber,
      storeNumber: found.number,
      store: record,
      terminal: terminals[0],
      eftStoreNumber: found.number,
    });
  });

  routes.post("/v1/devices/list", (call) => {
    const terminals = store(call.var.body.storeNumber)?.terminals ?? [];
    return call.json({ terminals: terminals.map((deviceNumber) => ({ deviceNumber })) });
  });
}
