import { removeMask, validaCPF } from "./documents";
import type { HttpResponse } from "./HttpService";
import { localTime } from "./json";

const HIDDEN = "*****";
const SECRET_NAME = /(password|senha|pinCode|certificateActivationKey|triple[-_]des[-_]key)$/i;
/** Of card numbers the log shows only the last four digits. */
const CARD_NAME = /cardNumber$/i;
const LONGEST_VALUE = 1_000;
const LONGEST_TEXT = 20_000;

/**
 * Writes any value for the log. Records become JSON without their secrets. An answer is shown without its request's
 * body, and a long text only with its beginning.
 */
export function logText(value: unknown): string {
  if (value === undefined || value === null) return "";
  if (typeof value !== "object" || value instanceof Error) return cut(String(value), LONGEST_TEXT);
  try {
    return cut(JSON.stringify(value, loggable), LONGEST_TEXT);
  } catch {
    return Array.isArray(value) ? "[Array]" : "[Object]";
  }
}

/** The text of a log record: the message and its parameters, without secrets. */
export function recordText(message: unknown, parameters: unknown): string {
  return maskSecrets(`${logText(message)} ${logText(parameters)}`);
}

/** A failed server call as the log shows it. */
export function failureText({ config, data }: HttpResponse): string {
  return `${config.method} ${config.url.split("?")[0]} ${data ? `=> ${logText(data)}` : ""}`;
}

/** A quoted value, up to its closing quote. In JSON within a text, backslashes stand before the quotes. */
const QUOTED = /\W*?[^\w\\"](?<slashes>\\*)"((?:\k<slashes>\\(?:\k<slashes>[\\"]|[^\\"])|[^\\"])*)/u;

/** Any other value, up to the end of its field. What follows blanks and punctuation alone is the next word of a sentence. */
const PLAIN = /[\s.,!?]*[^\p{L}\d_\s.,!?]\W*([^\s,;&}]+)/u;

/** The word "password" or "senha" with its value. */
const PASSWORD = new RegExp(`\\b(password|senha)(?:${QUOTED.source}|${PLAIN.source})`, "gu");

/** A CPF with or without its mask. The log keeps the digits in the middle, which tell customers apart. */
const CPF = /\b\d{3}(\.?\d{3}\.?\d{3}-?)\d{2}\b/g;

/** The number of a voucher, except for its last four digits. */
const VOUCHER = /\b(voucher(?:Number)?\W{1,8})[A-Z]?\d+(?=\d{4})/gi;

/**
 * Hides the values after the words "password" and "senha", the login in an address, the first and last digits of a CPF,
 * and the numbers of vouchers but for their last four digits.
 */
export function maskSecrets(text: string): string {
  return text
    .replace(PASSWORD, (found, word, _backslashes, quoted, plain) =>
      quoted || plain ? `${word}": "${HIDDEN}` : found,
    )
    .replace(VOUCHER, "$1")
    .replace(/:\/\/[^/\s"]+@/g, `://${HIDDEN}@`)
    .replace(CPF, (found, middle) => (validaCPF(removeMask(found)) ? `***${middle}**` : found));
}

function loggable(this: Record<string, unknown>, name: string, written: unknown): unknown {
  const value = this[name];
  if (value instanceof Error) return String(value);
  if (value instanceof Date && written !== null) return localTime(value);
  if (written && typeof written !== "object" && SECRET_NAME.test(name)) return HIDDEN;
  if (typeof written === "string" && CARD_NAME.test(name)) return written.slice(-4);
  if (typeof written === "string") return cut(written, LONGEST_VALUE);
  if (typeof written !== "object" || written === null) return written;
  if ("fqdn" in written && SECRET_NAME.test(String(written.fqdn))) return { ...written, value: HIDDEN };
  if ("status" in written && "config" in written) {
    const { status, config, data } = written as HttpResponse;
    return { status, method: config.method, url: config.url, data };
  }
  return written;
}

function cut(text: string, longest: number): string {
  return text.length > longest ? `${text.slice(0, longest)}… (${text.length} caracteres)` : text;
}
