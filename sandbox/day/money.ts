import { formatMoney } from "../../src/foundation/money";
import type { DetailedPayment } from "../../src/payment/SalePayment";
import type { SoldSale } from "../backOffice/sales";
import type { World } from "../world";
import type { Sight } from "./sight";

/** The cents of an amount that the screen shows as "R$ 1.234,56". */
export function centsOf(amount = ""): number {
  return Number(amount.replace(/\D/g, ""));
}

/**
 * Compares the change on the last screen of a sale with the cash that the customer gave. Each tap on "Dinheiro" may have been
 * the one that counted: `handed` has the cents of all of them. Returns the fault in words.
 */
export function wrongChange({ backOffice }: World, { text }: Sight, handed: number[]): string[] {
  const { salePayments = [] } = backOffice.data.sales.at(-1)?.sale ?? {};
  const paid = salePayments.findLast(({ paymentCodeMethod }) => paymentCodeMethod === "CASH");
  const taken = paid && centsOf(formatMoney(Number(paid.paymentValue)));
  // Some shops fix the amount. There the customer gives exactly what he owes, and `handed` has a 0.
  const due = taken && handed.length ? handed.map((cents) => Math.max(0, cents - taken)) : [0];
  const told = centsOf(/TROCO:\s+(R\$\s[\d.,]+)/.exec(text)?.[1]);
  return due.includes(told) ? [] : [`${told} cents of change instead of ${due}`];
}

/**
 * The integrated card terminal can't undo a card payment by itself: it asks the operator to do so in its own menu. Does
 * that, and returns whether each payment is undone now. `receipt` is the sale whose goods come back, if there is one.
 */
export function undoByHand({ lio, tef }: World, { text }: Sight, receipt?: SoldSale): boolean {
  if (!text.includes("Minha LIO > ")) return true;
  const ofSale: DetailedPayment[] = (receipt?.sale.salePayments ?? []).map((payment) => ({ ...payment }));
  const numbers = ofSale.map(({ paymentAuthorizerNSU }) => paymentAuthorizerNSU);
  const isUndone = Array.from(text.matchAll(/R\$\s[\d.]+,\d\d/g), ([amount]) => {
    const same = tef.payments.filter(({ cents }) => cents === centsOf(amount));
    const meant = same.find(({ number }) => numbers.includes(`9${number}`));
    if (meant?.state === "undone") return true;
    const isCharged = same.some(({ state }) => state !== "undone");
    if (meant) void tef.network.settle("undo", meant.number, false);
    else void lio.cancelSale(centsOf(amount) / 100);
    return isCharged;
  });
  return isUndone.every(Boolean);
}
