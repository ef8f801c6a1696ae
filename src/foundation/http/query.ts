import { toJson } from "../json";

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
