import { bytesToHex, hexToBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { EDE } from "des.js";
import type { App } from "../app";

const KEY_DIGITS = 48;
const BLOCK = 8;

/** What a card's second track tells: behind the number comes more, when it was not read by its stripe. */
export function readTrack(trilha2: string): { cardNumber: string; type: "CHIP" | "READ_CARD" } {
  const [cardNumber = ""] = trilha2.split("=");
  return { cardNumber, type: trilha2.indexOf("=") > 0 ? "CHIP" : "READ_CARD" };
}

/** As the back office wants it; unchanged where the store has no key. */
export function encryptCardNumber({ configService, logService }: App, cardNumber: string): string {
  const { triple_des_key: digits } = configService.config.business;
  if (!digits) {
    logService.warn("Chave Triple-DES não configurada, retornando cartão, decriptografado...");
    return cardNumber;
  }
  // A short key is repeated until it is long enough.
  const key = hexToBytes(digits.repeat(KEY_DIGITS).slice(0, KEY_DIGITS));
  const text = utf8ToBytes(cardNumber);
  const cipher = EDE.create({ type: "encrypt", key, padding: text.length % BLOCK !== 0 });
  return bytesToHex(Uint8Array.from(cipher.final(text))).toUpperCase();
}
