import { ecb } from "@noble/ciphers/aes.js";
import { hmac } from "@noble/hashes/hmac.js";
import { sha512 } from "@noble/hashes/sha2.js";
import { bytesToHex, utf8ToBytes } from "@noble/hashes/utils.js";
import { toBase64 } from "../../platform/base64";

/** Shared with the back office, which refuses calls signed with another: 16 printable ASCII characters. */
const key = utf8ToBytes(import.meta.env.VITE_INTEGRITY_KEY ?? "Quor-Halvix-2027");

/** Signs a body, as the very text that is sent. */
export function createMessageKey(body: string): string {
  return bytesToHex(hmac(sha512, key, utf8ToBytes(body)));
}

/**
 * Signs an absolute address in lower case. The query is signed as given here: a browser may still encode parts of it
 * when it sends them.
 */
export function createRequestKey(address: string, query?: string): string {
  const url = getFinalUrl(address);
  const signed = query === undefined ? url : withQuery(url, query);
  return createMessageKey(signed.toLowerCase());
}

export function withQuery(address: string, query: string): string {
  return `${address}${address.includes("?") ? "&" : "?"}${query}`;
}

/** The address as it is sent: without the scheme's default port, and with its path encoded. */
export function getFinalUrl(address: string): string {
  try {
    return new URL(address).href;
  } catch {
    throw new Error(`Endereço inválido: ${address}`);
  }
}

/** The encrypted header that tells the back office when a call was made, and by which version of the app. */
export function applicationData(now: Date, version: string): string {
  const data = utf8ToBytes(JSON.stringify({ currentDate: now.toISOString(), version }));
  return toBase64(ecb(key).encrypt(data));
}
