import { expect, test } from "vitest";
import { localNumber } from "./personFields";

test.each([
  ["(011) 98765-4321", "11987654321"],
  ["011 3265-4321", "1132654321"],
  ["+55 (011) 98765-4321", "11987654321"],
  ["0055 11 98765-4321", "11987654321"],
  ["(55) 99912-3456", "55999123456"],
  ["00000000000", "00000000000"],
])("the phone %s has the number %s in Brazil", (phone, number) => {
  expect(localNumber(phone)).toBe(number);
});
