/**
 * Writes digits by a pattern such as "999.999.999-99", as far as they go. A pattern may have several forms, separated
 * by "|", the shortest first. The first one with room for all digits is used.
 */
export function masked(digits: string, pattern: string): string {
  const forms = pattern.split("|");
  const form = forms.find((each) => roomIn(each) >= digits.length) ?? forms[forms.length - 1];
  let place = 0;
  let written = "";
  for (const sign of form) {
    if (place >= digits.length) break;
    written += sign === "9" ? digits[place++] : sign;
  }
  return written;
}

/**
 * The digits of a text, but no more than the pattern has room for. Leaves out Brazil's country code, which comes with
 * phone numbers that are pasted, with or without its sign.
 */
export function unmasked(text: string, pattern: string): string {
  const digits = text.replace(/^\D*\+55|\D/g, "");
  const room = Math.max(...pattern.split("|").map(roomIn));
  // Nobody can type two digits too many: the field drops the first of them.
  const hasCode = digits.length === room + 2 && digits.startsWith("55");
  return hasCode ? digits.slice(2) : digits.slice(0, room);
}

/** The place in a written text after its first `count` digits. */
export function endOfDigits(count: number, written: string): number {
  return new RegExp(`^(\\D*\\d){${count}}`).exec(written)?.[0].length ?? 0;
}

function roomIn(form: string): number {
  return form.split("9").length - 1;
}
