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
  const isTooMuch = isRefused(value) || !(value <= balanceOf(account));
  if (known ? known.state === "undone" : isTooMuch) return undefined;
  const payment = books.write("authorise", provider, id, value);
  if (payment && !known) account.payments.push(payment);
  return payment;
}

export function isRefused(value: number): boolean {
  return centsOf(value) === 51;
}

/** An amount that ends in ,52 is taken, and nobody ever says so. */
export async function heard({ value }: BookEntry): Promise<void> {
  if (centsOf(value) === 52) await new Promise(() => {});
}

/** For an amount that ends in ,53 a provider has no decision before it is asked for the third time. */
export function isUndecided({ value, history }: BookEntry): boolean {
  return centsOf(value) === 53 && history.length < 3;
}

function centsOf(value: number): number {
  return Math.round(value * 100) % 100;
}

/**
 * The number under which a provider books an attempt to pay that it knows by other signs: one that comes again has the
 * number that it had, until its payment is settled.
 */
export function numberOf({ data }: BackOffice, provider: string, attempt: unknown[]): string {
  const { attempts, books } = data;
  const sign = `${[provider, ...attempt]}`;
  const known = attempts[sign];
  if (known && books.find(provider, known)?.state === "open") return known;
  const number = String(books.entries.length + 1);
  attempts[sign] = number;
  return number;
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

/** Money for goods that came back: of a sale that was made, and once. */
export function giveBack(
  call: Call,
  { data: { books } }: BackOffice,
  provider: string,
  id: string,
): Response {
  if (books.find(provider, id)?.state !== "confirmed")
    return refusal(call, 409, "Não há pagamento a estornar.");
  books.write("undo", provider, id);
  return call.json({});
}
