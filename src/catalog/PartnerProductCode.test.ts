import { expect, test } from "vitest";
import { PartnerProductCode } from "./PartnerProductCode";

const code = (text?: string) => new PartnerProductCode(text);

test("the code of one label gives that of the other", () => {
  expect(code("123456$101").getReversePartnerCode()).toBe("123456$223");
  expect(code("123456$223").getReversePartnerCode()).toBe("123456$101");
});

test.each([
  ["123456$101", true],
  ["123456$223", true],
  ["123456$201", false],
  ["123456$10", false],
  ["123456$1011", false],
  ["123456$301", false],
  ["$100", false],
  ["123456", false],
  [undefined, false],
  ["12A456$101", false],
  ["12A456$1NaNNaN", false],
])("%s: %s", (text, valid) => {
  expect(code(text).isValid()).toBe(valid);
});

test("in long codes the weights start again, for the second digit one place earlier", () => {
  // All digits but one are 0, so the check digits show the weight of that one place.
  const digitsAt = (place: number) => code().calculateCheckDigits(`1${"0".repeat(place - 2)}`, "0");
  expect(digitsAt(24)).toBe("22");
  expect(digitsAt(25)).toBe("33");
});
