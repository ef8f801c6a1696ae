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

/** For a payment that comes without a number: nobody can tell a repetition from another payment. */
export function newNumber({ data }: BackOffice): string {
  return String(data.books.entries.length + 1);
}

/** Answers a confirmation or an undo: a provider knows what it has authorised, and agrees once. */
export function settle(
  call: Call,
  { data: { books } }: BackOffice,
  what: "confirm" | "undo",
  provider: string,
  id: unknown,
  reason = {},
): Response {
  const isAgain = books.find(provider, `${id}`)?.history.includes(what);
  if (books.write(what, provider, `${id}`) && !isAgain) return call.json({});
  return refusal(call, 409, isAgain ? "Pagamento já tratado." : "Pagamento não encontrado.", reason);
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
