import type { BackOffice } from "./BackOffice";
import type { BookEntry } from "./Books";
import { type Call, refusal } from "./calls";

/** What a customer can spend at a provider: a gift card, a voucher, the credit of a covenant's member. */
export interface Account {
  /** Reais, before all payments. */
  balance: number;
  payments: BookEntry[];
  /** What was put onto it since then. */
  loads?: BookEntry[];
}

export function balanceOf({ balance, loads = [], payments }: Account): number {
  const left = balance + sumOf(loads) - sumOf(payments);
  return Math.round(left * 100) / 100;
}

function sumOf(entries: BookEntry[]): number {
  return entries.reduce((sum, { state, value }) => sum + (state === "undone" ? 0 : value), 0);
}

/** By the cents of an amount a person decides what becomes of it, as at the card reader. */
const endsIn = (value: number, cents: number) => Math.round(value * 100) % 100 === cents;

/** An amount that ends in ,52 is taken, and nobody ever says so. */
export async function heard({ value }: BookEntry): Promise<void> {
  if (endsIn(value, 52)) await new Promise(() => {});
}

/**
 * Nothing when there is not enough left, or when the amount ends in ,51. An attempt that comes again is the same payment,
 * unless that was undone.
 */
export function pay(
  { data: { books } }: BackOffice,
  account: Account,
  provider: string,
  id: string,
  value: number,
): BookEntry | undefined {
  const known = books.find(provider, id);
  if (endsIn(value, 51)) return undefined;
  if (known ? known.state === "undone" : !(value <= balanceOf(account))) return undefined;
  const payment = books.write("authorise", provider, id, value);
  if (payment && !known) account.payments.push(payment);
  return payment;
}

/** Answers a confirmation or an undo: a provider knows what it has authorised. */
export function settle(
  call: Call,
  { data: { books } }: BackOffice,
  what: "confirm" | "undo",
  provider: string,
  id: unknown,
  reason = {},
): Response {
  if (books.write(what, provider, String(id))) return call.json({});
  return refusal(call, 409, "Pagamento não encontrado.", reason);
}
