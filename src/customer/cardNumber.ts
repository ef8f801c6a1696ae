import { bytesToHex, hexToBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { EDE } from "des.js";
import type { App } from "../app";

const KEY_DIGITS = 48;
const BLOCK = 8;

/** Enciphers the number for the back office. Returns it unchanged where the store has no key. */
export function encryptCardNumber({ configService, logService }: App, cardNumber: string): string {
  const { triple_des_key: digits } = configService.config.business;
  if (!digits) {
    logService.warn("Chave Triple-DES não configurada, retornando cartão, decriptografado...");
    return cardNumber;
  }
  const text = utf8ToBytes(cardNumber);
  const cipher = EDE.create({ type: "encrypt", key: keyOf(digits), padding: text.length % BLOCK !== 0 });
  return bytesToHex(Uint8Array.from(cipher.final(text))).toUpperCase();
}

/** Deciphers a number from the back office. Returns nothing when the store's key does not fit. */
export function decryptCardNumber(
  { configService, logService }: App,
  cardNumber: string,
): string | undefined {
  const { triple_des_key: digits } = configService.config.business;
  if (!digits) {
    logService.warn("Chave Triple-DES não configurada, retornando cartão, criptografado...");
    return cardNumber;
  }
  try {
    const cipher = EDE.create({ type: "decrypt", key: keyOf(digits), padding: false });
    const text = String.fromCharCode(...cipher.final(hexToBytes(cardNumber)));
    // After a short number there are characters that only fill the last block.
    return /^(\d{10,})\W*$/.exec(text)?.[1];
  } catch {
    return undefined;
  }
}

/** A short key is repeated until it is long enough. */
function keyOf(digits: string): Uint8Array {
  return hexToBytes(digits.repeat(KEY_DIGITS).slice(0, KEY_DIGITS));
}
