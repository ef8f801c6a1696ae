/** Digits as people write them, by a pattern such as "999.999.999-99": as far as the digits go. */
export function masked(digits: string, pattern: string): string {
  let place = 0;
  let written = "";
  for (const sign of pattern) {
    if (place >= digits.length) break;
    written += sign === "9" ? digits[place++] : sign;
  }
  return written;
}

/** The digits of a text, as many as the pattern takes. */
export function unmasked(text: string, pattern: string): string {
  return text.replace(/\D/g, "").slice(0, pattern.split("9").length - 1);
}
