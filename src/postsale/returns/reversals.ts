import type { App } from "../../app";
import { localTime } from "../../foundation/json";
import { MathUtils } from "../../foundation/MathUtils";
import type { ReturnItem, Transaction, TransactionItem, TransactionPayment } from "../Transaction";

const LINK_PROVIDERS = ["PAGAR_ME", "QUOR_BRISTO_LINK", "E_SITEF_WEB_CHECKOUT"];

/** How a payment is given back from here; nothing when it can't be. */
export function reversalOf(payment: TransactionPayment): "card" | "wallet" | "link" | undefined {
  const { paymentMethod, provider } = payment;
  if (paymentMethod === "PAYMENT_LINK" || LINK_PROVIDERS.includes(provider?.id ?? "")) return "link";
  if (paymentMethod === "QR_QUOR") return "wallet";
  return paymentMethod === "CREDIT" || paymentMethod === "DEBIT" ? "card" : undefined;
}

/** The number of the link: whatever was paid through it goes back at once. */
export function linkOf({ groupId, id, paymentMethod }: TransactionPayment): string {
  return paymentMethod === "PAYMENT_LINK" ? id : (groupId ?? "");
}

/** What a payment is remembered by: those of one link are one, and cards may all have the number of their sale. */
export function paymentName(payment: TransactionPayment, sale: Transaction): string {
  const { nsu, terminal } = sale.key;
  switch (reversalOf(payment)) {
    case "link":
      return `PAYMENT_LINK ${linkOf(payment)}`;
    case "card":
      return `CARD ${dayOf(sale)} ${terminal} ${nsu} ${sale.payments?.indexOf(payment)}`;
    default:
      return `${payment.paymentMethod} ${payment.id}`;
  }
}

export function namesOf(sale: Transaction): string[] {
  return (sale.payments ?? []).map((payment) => paymentName(payment, sale));
}

export function isReversible({ payments }: Transaction): boolean {
  return (payments ?? []).every(reversalOf);
}

/** As the store writes it: "2027-03-10". */
export function dayOf({ key }: Pick<Transaction, "key">): string {
  return key.date.split("T")[0] ?? "";
}

/** Only then the device itself gives the money back. */
export function isOfToday({ platform }: App, sale: Transaction): boolean {
  return dayOf(sale) === localTime(platform.clock.now()).slice(0, 10);
}

/** Units that can be told apart stay with the customer. */
export function leavesUnits({ availableFiscalItems }: Transaction, chosen: ReturnItem[]): boolean {
  const units = (lines: { quantity: number }[]) => lines.reduce((sum, { quantity }) => sum + quantity, 0);
  return units(chosen) < units((availableFiscalItems ?? []).filter(({ uuid }) => uuid));
}

/** Anything of the sale stays with him, or came back before: its payments can't go back whole. */
export function isPartial(sale: Transaction, chosen: ReturnItem[]): boolean {
  const hasOthers = sale.availableFiscalItems?.some(({ uuid }) => !uuid) ?? false;
  return leavesUnits(sale, chosen) || hasOthers || (sale.returnedFiscalItems?.length ?? 0) > 0;
}

/** What can still come back, each line at what was paid for it: a discount on the whole sale is shared out among them. */
export function linesToReturn(sale: Transaction): TransactionItem[] {
  const lines = sale.availableFiscalItems ?? [];
  const before = sumOf(sale.returnedFiscalItems ?? []);
  const all = MathUtils.add(before, sumOf(lines));
  if (!(all > sale.totalValue)) return lines;
  const paidUpTo = (sum: number) => MathUtils.round((sum * sale.totalValue) / all);
  let sum = before;
  return lines.map((line) => {
    const paidBefore = paidUpTo(sum);
    sum = MathUtils.add(sum, line.totalValue);
    return { ...line, totalValue: MathUtils.subtract(paidUpTo(sum), paidBefore) };
  });
}

/** What so many units of a line have cost. All of them: to the cent what was paid for the line. */
export function paidFor({ quantity, totalValue, unitValue }: TransactionItem, units: number): number {
  if (units === quantity) return totalValue;
  // After a discount the line has cost less than its units.
  return Math.min(mostFor(unitValue, units), MathUtils.divide(totalValue * units, quantity));
}

/** What so many units can have cost: their price is rounded to the cent, which hides up to half of one in each. */
export function mostFor(unitValue: number, units: number): number {
  return MathUtils.round((unitValue + 0.0049) * units);
}

export function sumOf(items: { totalValue?: number | undefined }[]): number {
  return items.reduce((sum, { totalValue }) => MathUtils.add(sum, totalValue), 0);
}
