import type { Digits } from "../../../src/foundation/BaseConfig";
import type { BackOffice } from "../BackOffice";
import { type Routes, refusal, sameNumber } from "../calls";
import { DESK } from "../past";
import type { Data } from "../seed";

/** A device that runs the app, as one of the store's terminals. */
export interface Terminal {
  storeNumber: Digits;
  number: number;
  /** Missing where the back office only knows the terminal's number. */
  uid?: string;
}

/** Browsers have no identifier, and all send this. */
const BROWSER = "1";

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
      terminal: terminalOf(office, found, uid).number,
      eftStoreNumber: found.number,
    });
  });

  routes.post("/v1/devices/list", (call) => {
    const { storeNumber } = call.var.body;
    const others = devicesOf(office, storeNumber).map(({ number }) => number);
    const terminals = new Set([...(store(storeNumber)?.terminals ?? []), ...others]);
    return call.json({ terminals: [...terminals].map((deviceNumber) => ({ deviceNumber })) });
  });
}

/** Keeps the number of a terminal that signs in for the device that has it, also when that came before the start. */
export function keepNumber(office: BackOffice, storeNumber: Digits, number: number): void {
  if (!devicesOf(office, storeNumber).some((each) => each.number === number))
    office.data.devices.push({ storeNumber, number });
}

/** The terminal that this device is. A new device gets the next free number of the store. */
function terminalOf(
  office: BackOffice,
  { number: storeNumber, terminals }: Data["stores"][number],
  uid: string,
): Terminal {
  const others = devicesOf(office, storeNumber);
  const known = others.find((each) => each.uid === uid);
  if (known && uid !== BROWSER) return known;
  const taken = [DESK, ...others.map(({ number }) => number)];
  let [number = 1] = terminals;
  while (taken.includes(number)) number++;
  const terminal = { storeNumber, number, uid };
  office.data.devices.push(terminal);
  return terminal;
}

function devicesOf({ data }: BackOffice, storeNumber: Digits): Terminal[] {
  return data.devices.filter((each) => sameNumber(each.storeNumber, storeNumber));
}
