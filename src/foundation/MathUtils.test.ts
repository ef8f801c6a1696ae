import { expect, test } from "vitest";
import { MathUtils } from "./MathUtils";

const { add, subtract, multiply, divide, round, trunc } = MathUtils;

test.each([
  ["0.1 + 0.2", add(0.1, 0.2), 0.3],
  ["10 - 9.99", subtract(10, 9.99), 0.01],
  ["19.9 × 3", multiply(19.9, 3), 59.7],
  ["10 ÷ 3", divide(10, 3), 3.33],
  ["1 ÷ 0", divide(1, 0), Number.POSITIVE_INFINITY],
  ["0 ÷ 0", divide(0, 0), Number.NaN],
  ["a quantity", add(1.2345, 0, 3), 1.235],
  ["texts and nothing", add("1.5 kg", null), 1.5],
  ["no number", add("kg", 1), Number.NaN],
  ["cents of a large amount", add(9999999999.99, 0), 9999999999.99],
  ["12 digits of a larger one", add(12345678901.26, 0), 12345678901.3],
  ["a half", round(1.005), 1.01],
  ["another half", round(2.675), 2.68],
  ["a negative half", round(-1.005), -1],
  ["an exact negative half", round(-0.125), -0.12],
  ["scale 0", round(2.5, 0), 2.5],
  ["not a number", round(Number.NaN), 0],
  ["cut", trunc(1.239), 1.23],
  ["cut toward zero", trunc(-1.239), -1.23],
  ["nothing to cut", trunc("1.2"), 1.2],
  ["a tiny rest", trunc(1e-16), 0],
  ["a huge amount", trunc(1.5e300), 1.5e300],
])("%s: %d", (_what, result, expected) => {
  expect(result).toBe(expected);
});
