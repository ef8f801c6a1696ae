import type { BackOffice } from "../BackOffice";
import { type Routes, refusal } from "../calls";
import { slipOf } from "../payments";

/** Credit that was loaded onto a phone. */
export interface PhoneCredit {
  transactionId: string;
  phoneNumber: string;
  /** Reais. */
  amount: number;
}

/** Credit for prepaid phones. Numbers that end in 51 can't be loaded. */
export function mobileRecharges(routes: Routes, { data }: BackOffice): void {
  const hasPlan = (phoneNumber: string) => phoneNumber.endsWith("51");

  routes.post("/v1/mobile-recharge/options", (call) =>
    call.json({
      mobileRechargeOptions: [50, 15, 30, 20, 100].map((value) => ({
        code: `LD${value}`,
        value,
        description: value === 100 ? "Recarga com bônus de internet em dobro por 30 dias" : "Recarga",
      })),
    }),
  );

  routes.post("/v1/mobile-recharge/validate", (call) =>
    hasPlan(call.var.body.phoneNumber)
      ? refusal(call, 409, "Este número não é pré-pago.")
      : call.json({ message: "Número válido." }),
  );

  routes.post("/v1/mobile-recharge/recharge", (call) => {
    const credit: PhoneCredit = call.var.body;
    const { amount, phoneNumber } = credit;
    if (hasPlan(phoneNumber)) return refusal(call, 409, "Este número não é pré-pago.");
    data.phoneCredits.push(credit);
    const text = slipOf(`RECARGA DE CELULAR ${phoneNumber}`, amount);
    return call.json({ companyReceipt: `${text}\nVIA LOJA`, customerReceipt: `${text}\nVIA CLIENTE` });
  });
}
