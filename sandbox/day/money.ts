import { formatMoney } from "../../src/foundation/money";
import type { DetailedPayment } from "../../src/payment/SalePayment";
import type { SoldSale } from "../backOffice/sales";
import type { World } from "../world";
import type { Sight } from "./sight";

/** Of an amount as it stands on the screen. */
export function centsOf(amount = ""): number {
  return Number(amount.replace(/\D/g, ""));
}

/**
 * What is wrong, on the last screen of a sale, with the change that the customer gets, in words. `handed`: the cents that he
 * would have handed over, at each tap that takes cash.
 */
export function wrongChange({ backOffice }: World, { text }: Sight, handed: number[]): string[] {
  const { salePayments = [] } = backOffice.data.sales.at(-1)?.sale ?? {};
  const paid = salePayments.findLast(({ paymentCodeMethod }) => paymentCodeMethod === "CASH");
  const taken = paid && centsOf(formatMoney(Number(paid.paymentValue)));
  // Where the amount can't be changed, he hands over what is due.
  const due = taken && handed.length ? handed.map((cents) => Math.max(0, cents - taken)) : [0];
  const told = centsOf(/TROCO:\s+(R\$\s[\d.,]+)/.exec(text)?.[1]);
  return due.includes(told) ? [] : [`${told} cents of change instead of ${due}`];
}

/**
 * The integrated terminal gives no money back by itself: where it tells the operator to do so, he does. False when he finds
 * nothing to give back. `receipt`: of the sale that comes back, if one does.
 */
export function giveBackByHand({ lio, tef }: World, { text }: Sight, receipt?: SoldSale): boolean {
  const told = /(?:cancelar:|Cancele|com cartão de)\s+([R$\s\d.,+]+)/.exec(text)?.[1];
  if (!told || !text.includes("Minha LIO > ")) return true;
  const payments: DetailedPayment[] = (receipt?.sale.salePayments ?? []).map((payment) => ({ ...payment }));
  const paid = payments.map(({ paymentAuthorizerNSU }) => paymentAuthorizerNSU);
  const isCharged = told.split("+").map((amount) => {
    const charged = tef.payments.filter(
      ({ cents, state }) => cents === centsOf(amount) && state !== "undone",
    );
    const meant = charged.find(({ number }) => paid.includes(`9${number}`));
    if (meant) void tef.network.settle("undo", meant.number, false);
    else void lio.cancelSale(centsOf(amount) / 100);
    return charged.length > 0;
  });
  return isCharged.every(Boolean);
}
