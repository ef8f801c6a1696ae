import { localTime } from "./json";

/** The time of day that some back offices add to a day without one. */
const MIDNIGHT_IN_UTC = /T00:00:00(\.0+)?(Z|\+00:?00)$/;

/** Reads a date from an answer. One without a time begins at midnight in local time, not in UTC. */
export function dateIn(text: string): Date {
  const date = text.replace(MIDNIGHT_IN_UTC, "");
  return new Date(date.length > 10 ? date : `${date}T00:00`);
}

/** Writes a day as "2027-03-10". The text is empty when this is no day. */
export function isoDay(day: Date | string | undefined): string {
  return written(day).slice(0, 10);
}

/** Writes a day as "10/03/2027". The text is empty when this is no day. */
export function formatDay(day: Date | string | undefined): string {
  return isoDay(day).split("-").reverse().join("/");
}

/** Writes a moment as "10/03/2027 14:07", or with its seconds. */
export function dayAndTime(moment: Date | string | undefined, toTheSecond = false): string {
  return `${formatDay(moment)} ${written(moment).slice(11, toTheSecond ? 19 : 16)}`.trim();
}

function written(moment: Date | string | undefined): string {
  const date = typeof moment === "string" ? dateIn(moment) : new Date(moment ?? Number.NaN);
  return Number.isNaN(date.getTime()) ? "" : localTime(date);
}
