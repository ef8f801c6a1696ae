/**
 * Writes a value as JSON to be sent, signed or stored. Its dates are in local time: "2027-03-10T14:07:09-03:00". Fields
 * whose names begin with "_" are for the app alone and are left out.
 */
export function toJson(value: unknown): string {
  return JSON.stringify(value, function (this: Record<string, unknown>, name, written) {
    return name.startsWith("_") ? undefined : inLocalTime(this[name], written);
  });
}

/** Writes a value as JSON with all its fields, also those that begin with "_". Only for copies in memory. */
export function toWholeJson(value: unknown): string {
  return JSON.stringify(value, function (this: Record<string, unknown>, name, written) {
    return inLocalTime(this[name], written);
  });
}

/** `written` is what JSON makes of `original`. For a date that is a text in UTC, so the date itself is written. */
function inLocalTime(original: unknown, written: unknown): unknown {
  return original instanceof Date && written !== null ? localTime(original) : written;
}

/** "2027-03-10T14:07:09-03:00" */
export function localTime(date: Date): string {
  const offset = -date.getTimezoneOffset();
  const shifted = new Date(date.getTime() + offset * 60_000).toISOString().slice(0, 19);
  const digits = (value: number) => String(Math.floor(value)).padStart(2, "0");
  return `${shifted}${offset < 0 ? "-" : "+"}${digits(Math.abs(offset) / 60)}:${digits(Math.abs(offset) % 60)}`;
}
