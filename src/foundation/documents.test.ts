import { expect, test } from "vitest";
import {
  applyCnpjMask,
  applyCpfMask,
  checkIccidNumber,
  checkImeiNumber,
  formatDocument,
  formatPhone,
  removeMask,
  validaCNPJ,
  validaCPF,
} from "./documents";

test.each([
  [validaCPF, ["52998224725", "11144477735", "00000000191", "52998224725 e mais"]],
  [validaCNPJ, ["11222333000181", "11.222.333/0001-81", "00000000000191"]],
  [checkImeiNumber, ["490154203237518", 490154203237518, "012345678901237"]],
  [checkIccidNumber, ["8991101200003204514", "79927398713", "950"]],
] as [(value: never) => boolean, unknown[]][])("%o accepts", (check, values) => {
  expect(values.filter((value) => !check(value as never))).toEqual([]);
});

test.each([
  [validaCPF, ["52998224726", "52998224715", "529.982.247-25", "11111111111", "5299822472", "", undefined]],
  [validaCNPJ, ["11222333000182", "11222333000171", "11111111111111", "1122233300018", "", undefined]],
  [checkImeiNumber, ["490154203237517", "49015420323751", "4901542032375180", "49-015420-323751-8", ""]],
  [checkIccidNumber, ["8991101200003204510", "799273987 13", ""]],
] as [(value: never) => boolean, unknown[]][])("%o refuses", (check, values) => {
  expect(values.filter((value) => check(value as never))).toEqual([]);
});

test("masks", () => {
  expect(formatDocument("529.982.247-25", "CPF")).toBe("529.982.247-25");
  expect(applyCpfMask("52998224725")).toBe("529.982.247-25");
  expect(applyCnpjMask("11222333000181")).toBe("11.222.333/0001-81");
  expect(removeMask("529.982.247-25")).toBe("52998224725");
  const phones = ["11987654321", "1132654321", "+5511987654321", undefined].map(formatPhone);
  expect(phones).toEqual(["(11)98765-4321", "(11)3265-4321", "+5511987654321", undefined]);
});
