import { expect, test } from "vitest";
import { receiverOf } from "./receiverOf";

test.each([
  ["(55) 99912-3456", "5555999123456"],
  ["+55 11 98765-4321", "5511987654321"],
  ["11987654321", "5511987654321"],
  ["(011) 98765-4321", "5511987654321"],
])("whoever pays by link has his phone (%s) with the country's code", (phoneNumber, sent) => {
  expect(receiverOf({ phoneNumber })).toEqual({ phoneNumber: sent });
});
