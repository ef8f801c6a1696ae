import { expect, test } from "vitest";
import { phone } from "../../customer/personFields";
import { endOfDigits, masked, unmasked } from "./mask";

test.each([
  ["", ""],
  ["390", "390"],
  ["3905", "390.5"],
  ["390.533.447-05", "390.533.447-05"],
  ["390.533.447-051", "390.533.447-05"],
])("typed %s, a CPF shows %s", (typed, shown) => {
  const pattern = "999.999.999-99";
  expect(masked(unmasked(typed, pattern), pattern)).toBe(shown);
});

test.each([
  ["1234567", "1234567"],
  ["12345678", "()1234-5678"],
  ["912345678", "()91234-5678"],
  ["1187654321", "(11)8765-4321"],
  ["11987654321", "(11)98765-4321"],
  ["+55 92 98765-4321", "(92)98765-4321"],
  ["5592987654321", "(92)98765-4321"],
  ["55987654321", "(55)98765-4321"],
  ["559876543210", "(55)98765-4321"],
])("typed %s, a phone shows %s", (typed, shown) => {
  const { pattern = "" } = phone;
  expect(masked(unmasked(typed, pattern), pattern)).toBe(shown);
});

test("the caret stays behind the digit that was typed", () => {
  expect([0, 2, 3, 11].map((count) => endOfDigits(count, "(11)98765-4321"))).toEqual([0, 3, 5, 14]);
});
