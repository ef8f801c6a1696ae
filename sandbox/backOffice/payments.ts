import type { BackOffice } from "./BackOffice";
import type { BookEntry } from "./Books";
import { type Call, refusal } from "./calls";

/** What a customer can spend at a provider: a gift card, a voucher, the credit of a covenant's member. */
export interface Account {
  /** Reais, before all payments. */
  balance: number;
  payments: BookEntry[];
}

export function balanceOf({ balance, payments }: Account): number {
  const made = payments.filter(({ state }) => state !== "undone");
  const left = made.reduce((total, { value }) => total - value, balance);
  return Math.round(left * 100) / 100;
}

/** Nothing when there is not enough left. An attempt that comes again is the same payment, unless that was undone. */
export function pay(
  { data: { books } }: BackOffice,
  account: Account,
  provider: string,
  id: string,
  value: number,
): BookEntry | undefined {
  const known = books.find(provider, id);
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
