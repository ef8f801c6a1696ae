import { ecb } from "@noble/ciphers/aes.js";
import { md5 } from "@noble/hashes/legacy.js";
import { concatBytes, randomBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { fromBase64, toBase64 } from "../platform/base64";

/** A build can read the files of another one only with the same passphrase. */
const passphrase = import.meta.env.VITE_FILE_PASSPHRASE ?? "gT7#vQ2m!Lx9@Rz4&Kd6Wp";

/**
 * Encrypts a text for the device's files: salted AES-256-ECB in Base64, readable with `openssl enc -d -aes-256-ecb -md
 * md5 -a -A`. Only OpenSSL needs its own mark, 8 characters that stand before the salt in plain text. The app reads a
 * text with any other mark, too.
 */
export function protect(text: string, mark = "Salted__"): string {
  const salt = randomBytes(8);
  return toBase64(concatBytes(utf8ToBytes(mark), salt, ecb(keyFor(salt)).encrypt(utf8ToBytes(text))));
}

/** Returns the mark of an encrypted text. */
export function markOf(text: string): string {
  return atob(text.slice(0, 12)).slice(0, 8);
}

/** Decrypts a text that `protect` has made under the same passphrase. Fails on any other. */
export function unprotect(text: string): string {
  const bytes = fromBase64(text);
  const salt = bytes.subarray(8, 16);
  return new TextDecoder("utf-8", { fatal: true }).decode(ecb(keyFor(salt)).decrypt(bytes.subarray(16)));
}

/** OpenSSL's derivation of a key from a passphrase: MD5, one round. */
function keyFor(salt: Uint8Array): Uint8Array {
  const secret = concatBytes(utf8ToBytes(passphrase), salt);
  const first = md5(secret);
  return concatBytes(first, md5(concatBytes(first, secret)));
}
