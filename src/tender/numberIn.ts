/** The number in a barcode, without a leading zero that only makes its length even. */
export function numberIn(code: string): string {
  return code.length % 2 === 0 && code.startsWith("0") ? code.slice(1) : code;
}
