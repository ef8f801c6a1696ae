import type { App } from "../app";
import type { SledReading } from "../platform/sled";

/** The length of a tag's header, which tells whether the tag sets off the store's alarm. */
const HEADER_LENGTH = 3;

/** The part of the code that never changes, and identifies the tag. */
export function coreOf(epc: string): string {
  return epc.slice(HEADER_LENGTH);
}

export function withHeader(epc: string, header: string): string {
  return header + coreOf(epc);
}

/** Whether the tag's alarm is off. Always false where the store has no header for that. */
export function isAlarmOff({ configService }: App, epc: string): boolean {
  const { epc_disable_prefix } = configService.config.business;
  return Boolean(epc_disable_prefix && epc.startsWith(epc_disable_prefix));
}

/** Whether the alarm of a sold piece is off: the sale has switched it off, or it was off before. */
export function isSilent(app: App, { epcTag, epcTagAlarmDisabled }: TaggedLine): boolean {
  return Boolean(epcTag && (epcTagAlarmDisabled || isAlarmOff(app, epcTag)));
}

interface TaggedLine {
  epcTag?: string | null;
  epcTagAlarmDisabled?: boolean;
}

/** The two codes that the sled may read of this tag: with its alarm on, and off. */
export function bothForms({ configService }: App, epc: string): [on: string, off: string] {
  const { epc_disable_prefix: off, epc_enable_prefix: on } = configService.config.business;
  return [withHeader(epc, on ?? ""), withHeader(epc, off ?? "")];
}

/** The code as it was read, and the one with the other header. */
export function withOtherForm(app: App, epc: string): [read: string, other: string] {
  const [on, off] = bothForms(app, epc);
  return [epc, epc === on ? off : on];
}

/** The product code in a tag. The tag has it as a hexadecimal number. */
export function productCodeIn(epc: string): string {
  return `${Number.parseInt(epc.slice(4, 16), 16)}`;
}

/** Whether the tag is for this product. The sled reports the code as a number, so leading zeros don't count. */
export function isTagOf({ productCode }: SledReading, product: { productCode: string }): boolean {
  const digits = (code: unknown) => `${code}`.replace(/^0+/, "");
  return digits(productCode) === digits(product.productCode);
}

/** The state of a tag: "OK", "ALREADY_DISABLED", "ERROR", or another word of the sled. Empty until it has answered. */
export type EpcTagStatus = string;

export function isSilenced(status: EpcTagStatus | undefined): boolean {
  return status === "OK" || status === "ALREADY_DISABLED";
}
