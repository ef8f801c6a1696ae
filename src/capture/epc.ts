import type { App } from "../app";
import type { SledReading } from "../platform/sled";

/** The characters in front, which tell whether the tag sets off the store's alarm. */
const HEADER_LENGTH = 3;

/** What never changes for the life of a tag, and so tells it from others. */
export function coreOf(epc: string): string {
  return epc.slice(HEADER_LENGTH);
}

export function withHeader(epc: string, header: string): string {
  return header + coreOf(epc);
}

/** Never, where the store has no header for silent tags. */
export function isAlarmOff({ configService }: App, epc: string): boolean {
  const { epc_disable_prefix } = configService.config.business;
  return Boolean(epc_disable_prefix && epc.startsWith(epc_disable_prefix));
}

/** What the sled may read of it: with its alarm on, and off. */
export function bothForms({ configService }: App, epc: string): [on: string, off: string] {
  const { epc_disable_prefix: off, epc_enable_prefix: on } = configService.config.business;
  return [withHeader(epc, on ?? ""), withHeader(epc, off ?? "")];
}

/** As it was read first, then with the other of the two headers. */
export function withOtherForm(app: App, epc: string): [read: string, other: string] {
  const [on, off] = bothForms(app, epc);
  return [epc, epc === on ? off : on];
}

/** The product that a tag was made for: a number in hexadecimal digits. */
export function productCodeIn(epc: string): string {
  return `${Number.parseInt(epc.slice(4, 16), 16)}`;
}

/** The sled tells the code in a tag as a number; that of a product may begin with zeros. */
export function isTagOf({ productCode }: SledReading, product: { productCode: string }): boolean {
  const digits = (code: unknown) => `${code}`.replace(/^0+/, "");
  return digits(productCode) === digits(product.productCode);
}

/** What became of a tag: "OK", "ALREADY_DISABLED", "ERROR", or another word of the sled's. Empty until it has answered. */
export type EpcTagStatus = string;

export function isSilenced(status: EpcTagStatus | undefined): boolean {
  return status === "OK" || status === "ALREADY_DISABLED";
}
