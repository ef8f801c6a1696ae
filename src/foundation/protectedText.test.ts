import { expect, test } from "vitest";
import { protect, unprotect } from "./protectedText";

test("reads what OpenSSL's salted AES-256-ECB writes", () => {
  const file =
    "U2FsdGVkX19en1+RtY8i+saWT8Dzgy8eg7rVvDO/V7AmW53QfXY0g8LEZ2GRxEHY7QfiVW60fRKTh04PCfZp0uh8I+ha3BcNFEew8E5djd0cFOtN8LUmSXuhbLo0a3TV";
  expect(JSON.parse(unprotect(file))).toEqual({
    nsu: 150,
    cartNsu: 148,
    date: "2027-03-10T17:00:00.000Z",
    nota: "Ação",
  });
});

test("gives every text back, under a fresh salt each time", () => {
  for (const text of ["", "x".repeat(16), "Ação €".repeat(9999)]) expect(unprotect(protect(text))).toBe(text);
  expect(protect("{}")).not.toBe(protect("{}"));
  expect(atob(protect("{}")).slice(0, 8)).toBe("Salted__");
});

test.each([
  ["empty", ""],
  ["plain", "{}"],
  ["cut", protect('{"nsu":150,"cartNsu":148}').slice(0, 40)],
])("refuses a text that is %s", (_, text) => {
  expect(() => JSON.parse(unprotect(text))).toThrow();
});
