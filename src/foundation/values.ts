import type { Digits } from "./BaseConfig";
import { toWholeJson } from "./json";

/** Absent, false, zero, not a number, an empty text or an empty list. */
export function isNullOrEmpty(value: unknown): boolean {
  return !value || (Array.isArray(value) && value.length === 0);
}

export function isNotEmptyArray(value: unknown): value is unknown[] {
  return Array.isArray(value) && value.length > 0;
}

/** Digits only: no sign, point or blank. The number zero counts as empty, the text "0" does not. */
export function isInteger(value: unknown): boolean {
  return !isNullOrEmpty(value) && /^\d+$/.test(String(value));
}

/** The back office may send anything; what is no text counts as not set. */
export function textOf(value: unknown): string {
  return typeof value === "string" ? value : "";
}

/** Whether a text as a whole reads as a decimal number. */
export function isNumeric(value: unknown): boolean {
  return typeof value === "string" && /^\s*[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?\s*$/i.test(value);
}

/** The pieces of a setting that lists several. Blanks around them mean nothing. */
export function piecesOf(list: string, separator: string): string[] {
  return list.split(separator).map((piece) => piece.trim());
}

/** The amount that an answer gives, be it as a text; nothing where it gives none that can be charged or sold. */
export function amountIn(value: unknown): number | undefined {
  const amount = isNumeric(value) ? Number(value) : value;
  return typeof amount === "number" && amount >= 0 && amount < Number.POSITIVE_INFINITY ? amount : undefined;
}

/** So many digits at the end of a number, with zeros before a short one. */
export function lastDigits(number: Digits | undefined, count: number): string {
  return `${number ?? ""}`.padStart(count, "0").slice(-count);
}

/** The entries of an answer's list that have such an amount in this field, there as a number. */
export function withAmount<T extends object>(list: T[] | null | undefined, field: keyof T): T[] {
  const read = (list ?? []).filter(Boolean).map((entry) => ({ ...entry, [field]: amountIn(entry[field]) }));
  return read.filter((entry) => entry[field] !== undefined);
}

/** A copy without the fields that are absent, false, zero or empty texts. */
export function removeEmptyAttributes<T extends object>(record: T): Partial<T> {
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value)) as Partial<T>;
}

/** The order of two values, for sorting; those that can't be compared count as equal. */
export function compareTo<T>(first: () => T, second: () => T): number {
  const [a, b] = [first(), second()];
  if (a > b) return 1;
  return a < b ? -1 : 0;
}

/** A copy down to the last record, in which everything keeps its class. */
export function cloneDeep<T>(value: T): T {
  return copy(value, new Map()) as T;
}

/** A copy of the plain data alone: dates become texts, operations and absent fields go. */
export function cloneObject<T>(value: T): T {
  return value === undefined ? (null as T) : JSON.parse(toWholeJson(value));
}

function copy(value: unknown, copies: Map<object, object>): unknown {
  if (typeof value !== "object" || value === null) return value;
  const known = copies.get(value);
  if (known) return known;
  if (value instanceof Date) return new Date(value);

  const own = Array.isArray(value) ? [] : Object.create(Object.getPrototypeOf(value));
  copies.set(value, own);
  for (const name of Object.keys(value)) own[name] = copy((value as Record<string, unknown>)[name], copies);
  return own;
}
