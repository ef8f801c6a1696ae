/** The number in a barcode: some have a zero in front that only makes their length even. */
export function numberIn(code: string): string {
  return code.length % 2 === 0 && code.startsWith("0") ? code.slice(1) : code;
}
