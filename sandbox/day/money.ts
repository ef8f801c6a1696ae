import { formatMoney } from "../../src/foundation/money";
import type { DetailedPayment } from "../../src/payment/SalePayment";
import type { SoldSale } from "../backOffice/sales";
import type { World } from "../world";
import { sumOf } from "./prices";
import type { Sight } from "./sight";

/** The cents of an amount that the screen shows as "R$ 1.234,56". */
export function centsOf(amount = ""): number {
  return Number(amount.replace(/\D/g, ""));
}

/**
 * Compares the last screen of a sale, or of bills, with what the back office has, and its change with the cash that the customer gave. Each
 * tap on "Dinheiro" may have been the one that counted: `handed` has the cents of all of them. Returns the faults in words.
 */
export function wrongAmounts({ backOffice }: World, { text }: Sight, handed: number[]): string[] {
  const { billPayments, sales, settings } = backOffice.data;
  const { salePayments = [], totalValue = 0 } = sales.at(-1)?.sale ?? {};
  const paid = salePayments.findLast(({ paymentCodeMethod }) => paymentCodeMethod === "CASH");
  const taken = paid && centsOf(formatMoney(Number(paid.paymentValue)));
  // A promotion for cash may have made the sale cheaper than the customer has read: he gets the difference back.
  const due = taken && handed.length ? handed.map((cents) => Math.max(0, cents - taken)) : [0];
  const told = centsOf(/TROCO:\s+(R\$\s[\d.,]+)/.exec(text)?.[1]);
  const faults = due.includes(told) ? [] : [`${told} cents of change instead of ${due}`];

  const areCharged = settings["calderine.business.apply-charges-on-payment-value"] === true;
  const received = (payments: { paymentValue: unknown }[]) =>
    sumOf(payments.map(({ paymentValue }) => paymentValue));
  const bills = received(billPayments.at(-1)?.data.payments ?? []);
  const totals = [bills, areCharged ? received(salePayments) : totalValue];
  const cents = totals.map((total) => centsOf(formatMoney(total)));
  const shown = centsOf(/Total\s+(R\$\s[\d.,]+)/.exec(text)?.[1]);
  // The screen shows no total beside the change, nor for a sale that another session began.
  if (shown && !cents.includes(shown)) faults.push(`a total of ${shown} cents instead of ${cents}`);
  return faults;
}

/**
 * The integrated card terminal can't undo a card payment by itself: it asks the operator to do so in its own menu. Does
 * that, and returns whether each payment is undone now. `receipt` is the sale whose goods come back, if there is one.
 */
export function undoByHand({ lio, tef }: World, { text }: Sight, receipt?: SoldSale): boolean {
  if (!text.includes("Minha LIO > ")) return true;
  const ofSale: DetailedPayment[] = (receipt?.sale.salePayments ?? []).map((payment) => ({ ...payment }));
  // Questions are about goods that come back, notices about payments that were just taken.
  const isNew = !text.includes("?");
  const numbers = isNew ? [] : ofSale.map(({ paymentAuthorizerNSU }) => paymentAuthorizerNSU);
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
