import { toJson } from "./json";
import { isNullOrEmpty } from "./values";

/**
 * The query of a GET: names in ascending order, those without a value left out, one pair for each element of a
 * list, dates in UTC.
 */
export function queryString(params: Record<string, unknown>): string {
  return Object.keys(params)
    .sort()
    .flatMap((name) => {
      const values = [params[name] ?? []].flat();
      return values.map((value) => `${encode(name)}=${encode(textOf(value))}`);
    })
    .join("&");
}

/** The query text of the fields that are not empty, in their order, for callers who write it into the address. */
export function jsonToUriParam(fields: Record<string, unknown> | null | undefined): string {
  const filled = Object.entries(fields ?? {}).filter(([, value]) => !isNullOrEmpty(value));
  return new URLSearchParams(filled.map(([name, value]) => [name, String(value)])).toString();
}

function textOf(value: unknown): string {
  if (value instanceof Date) return value.toISOString();
  return typeof value === "object" ? toJson(value) : String(value);
}

const PLAIN: Record<string, string> = {
  "%40": "@",
  "%3A": ":",
  "%24": "$",
  "%2C": ",",
  "%3B": ";",
  "%20": "+",
};

function encode(text: string): string {
  return encodeURIComponent(text).replace(/%(40|3A|24|2C|3B|20)/g, (code) => PLAIN[code] ?? code);
}
