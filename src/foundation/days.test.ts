import { expect, test } from "vitest";
import { dayAndTime, formatDay } from "./days";

test.each([
  ["2027-03-10", "10/03/2027"],
  ["2027-03-10T00:00:00Z", "10/03/2027"],
  ["2027-03-10T00:00:00.000+00:00", "10/03/2027"],
  ["2027-03-10T00:30:00Z", "09/03/2027"],
  [new Date(2027, 2, 10, 23, 59), "10/03/2027"],
  [Date.UTC(2027, 2, 10, 12) as never, "10/03/2027"],
  ["amanhã", ""],
  [undefined, ""],
])("the day of %s is %s", (day, text) => {
  expect(formatDay(day)).toBe(text);
});

test("a moment is shown by the store's clock", () => {
  expect(dayAndTime("2027-03-10T17:07:09Z")).toBe("10/03/2027 14:07");
  expect(dayAndTime("2027-03-10T17:07:09Z", true)).toBe("10/03/2027 14:07:09");
});
