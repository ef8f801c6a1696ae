import { ecb } from "@noble/ciphers/aes.js";
import { randomBytes } from "@noble/hashes/utils.js";
import { fromBase64, toBase64 } from "../../../src/platform/base64";
import type { BackOffice } from "../BackOffice";
import { type Routes, refusal } from "../calls";

/** The PIN that every customer has received. */
const PIN = "1234";

/** Customers accept the terms of the store when they buy for the first time. */
export function consentTerm(routes: Routes, office: BackOffice): void {
  /** The key for the next PIN of each customer. */
  const keys = new Map<string, Uint8Array>();

  routes.get("/v1/customer/eula", (call) => {
    const { documentValue = "" } = call.req.query();
    if (office.data.agreed.includes(documentValue)) return call.json({ alreadyAccepted: true });
    const key = randomBytes(16);
    keys.set(documentValue, key);
    return call.json({ alreadyAccepted: false, key: { type: "AES", length: 128, value: toBase64(key) } });
  });

  routes.post("/v1/customer/eula", (call) => {
    const { documentValue, pin } = call.var.body;
    const key = keys.get(documentValue);
    const typed = key && new TextDecoder().decode(ecb(key).decrypt(fromBase64(pin)));
    if (typed !== PIN) return refusal(call, 400, "PIN inválido.");
    office.data.agreed.push(documentValue);
    return call.json({ pinType: "SMS" });
  });
}
