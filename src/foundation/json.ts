/**
 * The JSON text of a value, with its dates in local time: "2027-03-10T14:07:09-03:00". What is sent, signed or
 * stored is written with this. Fields whose names begin with "_" are the app's own, and left out.
 */
export function toJson(value: unknown): string {
  return JSON.stringify(value, function (this: Record<string, unknown>, name, written) {
    return name.startsWith("_") ? undefined : inLocalTime(this[name], written);
  });
}

/** The same with the app's own fields: for copies in memory. */
export function toWholeJson(value: unknown): string {
  return JSON.stringify(value, function (this: Record<string, unknown>, name, written) {
    return inLocalTime(this[name], written);
  });
}

/** Dates have already become UTC texts when a field is written; the record still has them. */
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
