import type { App } from "../../app";
import { localTime } from "../../foundation/json";
import { MathUtils } from "../../foundation/MathUtils";
import { priceOf } from "../readSale";
import type { ReturnItem, Transaction, TransactionItem, TransactionPayment } from "../Transaction";

const LINK_PROVIDERS = ["PAGAR_ME", "QUOR_BRISTO_LINK", "E_SITEF_WEB_CHECKOUT"];

/** How this terminal gives the payment back; nothing when it can't, as with a link or a wallet whose number is missing. */
export function reversalOf(payment: TransactionPayment): "card" | "wallet" | "link" | undefined {
  const { paymentMethod, provider } = payment;
  if (paymentMethod === "PAYMENT_LINK" || LINK_PROVIDERS.includes(provider?.id ?? ""))
    return linkOf(payment) ? "link" : undefined;
  if (paymentMethod === "QR_QUOR") return payment.id ? "wallet" : undefined;
  return paymentMethod === "CREDIT" || paymentMethod === "DEBIT" ? "card" : undefined;
}

/** The number of the link. All payments through one link go back together. */
export function linkOf({ groupId, id, paymentMethod }: TransactionPayment): string {
  return paymentMethod === "PAYMENT_LINK" ? id : (groupId ?? "");
}

/**
 * The name under which the device remembers a payment. Payments of one link share a name. Cards need more than their
 * number, since all may have that of their sale.
 */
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

/** The day as the store writes it: "2027-03-10". */
export function dayOf({ key }: Pick<Transaction, "key">): string {
  return key.date.split("T")[0] ?? "";
}

/** Whether the sale is of today. Only then this terminal gives the money back itself. */
export function isOfToday({ platform }: App, sale: Transaction): boolean {
  return dayOf(sale) === localTime(platform.clock.now()).slice(0, 10);
}

/** Whether the customer keeps some of the units that have their own numbers. */
export function leavesUnits({ availableFiscalItems }: Transaction, chosen: ReturnItem[]): boolean {
  const units = (lines: { quantity: number }[]) => lines.reduce((sum, { quantity }) => sum + quantity, 0);
  return units(chosen) < units((availableFiscalItems ?? []).filter(({ uuid }) => uuid));
}

/** Whether the customer keeps any goods, or has returned some before. Then the payments can't go back whole. */
export function isPartial(sale: Transaction, chosen: ReturnItem[]): boolean {
  const hasOthers = sale.availableFiscalItems?.some(({ uuid }) => !uuid) ?? false;
  return leavesUnits(sale, chosen) || hasOthers || (sale.returnedFiscalItems?.length ?? 0) > 0;
}

/** The lines that can still come back, at the price that was paid: a discount on the whole sale is divided among them. */
export function linesToReturn(sale: Transaction): TransactionItem[] {
  const lines = discounted(sale.availableFiscalItems);
  const before = sumOf(discounted(sale.returnedFiscalItems));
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

function discounted(lines: TransactionItem[] | null | undefined): TransactionItem[] {
  return (lines ?? []).map((line) => ({ ...line, totalValue: priceOf(line) }));
}

/** The price that was paid for so many units of a line. For all units it is exactly that of the line. */
export function paidFor({ quantity, totalValue, unitValue }: TransactionItem, units: number): number {
  if (units === quantity) return totalValue;
  // A discount makes the line cheaper than the sum of its units.
  return Math.min(mostFor(unitValue, units), MathUtils.divide(totalValue * units, quantity));
}

/** The highest price of so many units. The price of each is rounded, which may hide up to half a cent. */
export function mostFor(unitValue: number, units: number): number {
  return MathUtils.round((unitValue + 0.0049) * units);
}

export function sumOf(items: { totalValue?: number | undefined }[]): number {
  return items.reduce((sum, { totalValue }) => MathUtils.add(sum, totalValue), 0);
}
