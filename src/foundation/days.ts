import { localTime } from "./json";

/** The moment that an answer gives. A day without a time begins here, not in Greenwich. */
export function dateIn(text: string): Date {
  return new Date(text.length > 10 ? text : `${text}T00:00`);
}

/** "2027-03-10"; nothing for what is no day. */
export function isoDay(day: Date | string | undefined): string {
  return written(day).slice(0, 10);
}

/** "10/03/2027"; nothing for what is no day. */
export function formatDay(day: Date | string | undefined): string {
  return isoDay(day).split("-").reverse().join("/");
}

/** "10/03/2027 14:07", or to the second. */
export function dayAndTime(moment: Date | string | undefined, toTheSecond = false): string {
  return `${formatDay(moment)} ${written(moment).slice(11, toTheSecond ? 19 : 16)}`.trim();
}

function written(moment: Date | string | undefined): string {
  const date = typeof moment === "string" ? dateIn(moment) : new Date(moment ?? Number.NaN);
  return Number.isNaN(date.getTime()) ? "" : localTime(date);
}
