import { localTime } from "./json";

/** The moment that an answer gives. A day without a time begins here, not in Greenwich. */
export function dateIn(text: string): Date {
  return new Date(text.length > 10 ? text : `${text}T00:00`);
}

/** "10/03/2027" */
export function formatDay(date: Date): string {
  return localTime(date).slice(0, 10).split("-").reverse().join("/");
}
