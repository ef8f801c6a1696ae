import { formatDay } from "../days";

/** A day while the operator types it: eight digits, in the order day, month, year. */
export class DateEntry {
  digits: string;

  constructor(day?: Date) {
    this.digits = day ? formatDay(day).replace(/\D/g, "") : "";
  }

  /** Midnight of the typed day. Nothing while digits are missing, or when there is no such day. */
  get date(): Date | undefined {
    const [, day, month, year] = (/^(\d\d)(\d\d)(\d{4})$/.exec(this.digits) ?? []).map(Number);
    if (!day || !month || !year) return undefined;
    const date = new Date(year, month - 1, day);
    return new DateEntry(date).digits === this.digits ? date : undefined;
  }

  /** Whether all digits are there, but no such day exists, as with 31/02. */
  get isWrong(): boolean {
    return this.digits.length === 8 && !this.date;
  }
}
