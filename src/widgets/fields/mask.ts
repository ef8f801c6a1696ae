/**
 * Digits as people write them, by a pattern such as "999.999.999-99": as far as the digits go. A pattern may have
 * several forms, the shortest first and "|" between them: the first with room for all digits counts.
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

/** The digits of a text, as many as the pattern takes. */
export function unmasked(text: string, pattern: string): string {
  return text.replace(/\D/g, "").slice(0, Math.max(...pattern.split("|").map(roomIn)));
}

/** Where the first so many digits of a written text end. */
export function endOfDigits(count: number, written: string): number {
  return new RegExp(`^(\\D*\\d){${count}}`).exec(written)?.[0].length ?? 0;
}

function roomIn(form: string): number {
  return form.split("9").length - 1;
}
