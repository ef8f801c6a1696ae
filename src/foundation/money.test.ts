import { expect, test } from "vitest";
import { formatMoney, keyedMoney, keyedPercentage } from "./money";

test.each([
  ["R$ 0,00", "R$ 0,001", 0, 0.01],
  ["R$ 1,23", "R$ 1,234", 1.23, 12.34],
  ["R$ 12,34", "R$ 12,3", 12.34, 1.23],
  ["R$ 1,23", "", 1.23, 0],
  ["R$ 1,23", "-R$ 1,23x", 1.23, 1.23],
])("from %s the keystroke that makes %s gives the amount", (_before, text, old, amount) => {
  expect(keyedMoney(text, old)).toBe(amount);
});

test.each([
  ["above the largest", "R$ 100,01", { valormax: 100 }],
  ["below the smallest", "R$ 4,99", { valormin: 5 }],
  ["while the largest is not known", "R$ 0,01", { valormax: Number.NaN }],
])("a keystroke that leads %s changes nothing", (_case, text, bounds) => {
  expect(keyedMoney(text, 50, bounds)).toBe(50);
  expect(keyedMoney(text, null, bounds)).toBeNull();
});

test("the bounds themselves are allowed, in whole cents", () => {
  expect(keyedMoney("R$ 10,01", 0, { valormin: 10.005, valormax: 10.0149 })).toBe(10.01);
});

test("an amount reads as money", () => {
  expect(formatMoney(1234.56).replace(/\s/, " ")).toBe("R$ 1.234,56");
  expect(formatMoney(0.5, { digitosfracao: 3 }).replace(/\s/, " ")).toBe("R$ 0,500");
  expect(formatMoney(undefined as never)).toBe("--");
});

test.each([
  ["150%", undefined, 100],
  ["12,5%", undefined, 12],
  ["2.5%", undefined, 2],
  [",5%", undefined, 0],
  ["05%", undefined, 5],
  ["%", undefined, 0],
  ["31%", 30, 30],
])("the percentage keyed as %s, at most %s, is %s", (text, largest, percentage) => {
  expect(keyedPercentage(text, largest)).toBe(percentage);
});
