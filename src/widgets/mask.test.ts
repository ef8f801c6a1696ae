import { expect, test } from "vitest";
import { masked, unmasked } from "./mask";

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
