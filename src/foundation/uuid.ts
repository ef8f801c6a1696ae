import { bytesToHex, randomBytes } from "@noble/hashes/utils.js";

/** Makes a new random UUID, also on devices whose `crypto` can't. */
export function uuid(): string {
  const bytes = randomBytes(16);
  const mark = (place: number, bits: number, free: number) => {
    bytes[place] = bits | ((bytes[place] ?? 0) & free);
  };
  mark(6, 0x40, 0x0f);
  mark(8, 0x80, 0x3f);
  return bytesToHex(bytes).replace(/^(.{8})(.{4})(.{4})(.{4})/, "$1-$2-$3-$4-");
}
