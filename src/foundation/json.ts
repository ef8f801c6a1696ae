/**
 * The JSON text of a value, with its dates in local time: "2027-03-10T14:07:09-03:00". What is sent, signed,
 * stored or logged is written with this.
 */
export function toJson(value: unknown): string {
  return JSON.stringify(value, function (this: Record<string, unknown>, name, written) {
    // Dates have already become UTC texts here; the record still has them.
    const original = this[name];
    return original instanceof Date && written !== null ? localTime(original) : written;
  });
}

/** "2027-03-10T14:07:09-03:00" */
export function localTime(date: Date): string {
  const offset = -date.getTimezoneOffset();
  const shifted = new Date(date.getTime() + offset * 60_000).toISOString().slice(0, 19);
  const digits = (value: number) => String(Math.floor(value)).padStart(2, "0");
  return `${shifted}${offset < 0 ? "-" : "+"}${digits(Math.abs(offset) / 60)}:${digits(Math.abs(offset) % 60)}`;
}
