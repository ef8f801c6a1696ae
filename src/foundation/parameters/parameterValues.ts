import type { PaymentPlanProviders } from "../BaseConfig";
import type { IdName } from "../Business";
import { piecesOf } from "../values";

/**
 * Converts a value from the back office for the configuration. `builtIn` is the field's built-in value. Badly formed
 * pieces are left out and reported to `warn`. Fails when the value can't be used at all.
 */
export type Conversion = (value: unknown, builtIn: unknown, warn: (text: string) => void) => unknown;

/** An empty value (null, an empty text, false or zero) gives the built-in one. */
export const orBuiltIn: Conversion = (value, builtIn) => value || builtIn;

/** Converts a text with `read`. An empty value gives the built-in one. */
export const readOrBuiltIn =
  (read: (text: string) => unknown): Conversion =>
  (value, builtIn) =>
    value ? read(text(value)) : builtIn;

/** Makes a list of a text with `cut`. An empty value gives an empty list, not the built-in one. */
export const listOf =
  (cut: (text: string) => unknown[]): Conversion =>
  (value) =>
    value ? cut(text(value)) : [];

export const words = (list: string) => list.split(/[\s;,]/);
export const cutAt = (separator: string) => (list: string) => piecesOf(list, separator);

export function idNames(list: string): IdName[] {
  return piecesOf(list, ";").map((piece) => {
    const [id = "", name] = piecesOf(piece, "=");
    return name === undefined ? { id } : { id, name };
  });
}

/** Converts a text to lower case. Only null gives the built-in value. */
export const lowerCase: Conversion = (value, builtIn) => text(value ?? builtIn).toLowerCase();

/** Reads a time limit. Less than a minute counts as a minute. */
export const seconds: Conversion = (value) => {
  const number = typeof value === "string" ? Number(value) : value;
  return typeof number === "number" && Number.isFinite(number) && number > 60 ? number : 60;
};

export const cardPrefixes: Conversion = (value, _builtIn, warn) => {
  if (!value) return [];
  return words(text(value)).filter((piece) => {
    if (piece && piece.length !== 6) warn(`Bin do cartão inválido e será ignorado: ${piece}`);
    return piece.length === 6;
  });
};

/** "a=b;c=d" as { A: "B", C: "D" }; `title` is the parameter's name for the administrator. */
export const upperCaseMap =
  (title: string): Conversion =>
  (value, _builtIn, warn) =>
    textMap(value, title, warn, (word) => word.toUpperCase());

/** "a=b;c=d" as { A: "b", C: "d" }; without a usable pair, the built-in map. */
export const labelMap =
  (title: string): Conversion =>
  (value, builtIn, warn) =>
    textMap(value, title, warn, (label) => label) ?? builtIn;

function textMap(
  value: unknown,
  title: string,
  warn: (text: string) => void,
  read: (text: string) => string,
): Record<string, string> | null {
  const pairs: [string, string][] = [];
  for (const piece of pieces(value)) {
    const [name, content, ...more] = piecesOf(piece, "=");
    if (!name || !content || more.includes("")) warn(`${title} configurado incorretamente: ${piece}`);
    else pairs.push([name.toUpperCase(), read(content)]);
  }
  return mapOf(pairs);
}

/** "CREDIT=HALVIX,30000;DEBIT=HALVIX": the provider that finds the plans of each payment method, and its time limit. */
export const planProviders: Conversion = (value, _builtIn, warn): PaymentPlanProviders | null => {
  const providers: [string, { id: string; timeout?: string }][] = [];
  for (const piece of pieces(value)) {
    const [method, provider] = piecesOf(piece, "=");
    const [id, timeout] = piecesOf(provider ?? "", ",");
    if (provider === undefined) warn(`Payment Plan Provider configurado incorretamente: ${piece}`);
    else if (!method) warn(`Payment Plan Provider possui PaymentMethod nulo: ${piece}`);
    else if (!id) warn(`Payment Plan Provider possui ID nulo: ${piece}`);
    else if (timeout === undefined) providers.push([method, { id }]);
    else if (!Number.isNaN(Number(timeout))) providers.push([method, { id, timeout }]);
    else {
      warn(`Payment Plan Provider possui timeout invalido, será ignorado: ${piece}`);
      providers.push([method, { id }]);
    }
  }
  return mapOf(providers);
};

function pieces(value: unknown): string[] {
  return value === undefined || value === null || value === "" ? [] : piecesOf(text(value), ";");
}

function mapOf<T>(pairs: [string, T][]): Record<string, T> | null {
  return pairs.length > 0 ? Object.fromEntries(pairs) : null;
}

function text(value: unknown): string {
  if (typeof value !== "string") throw new TypeError("not a text");
  return value;
}
