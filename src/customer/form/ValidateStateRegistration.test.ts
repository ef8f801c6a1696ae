import { expect, test } from "vitest";
import { ValidateStateRegistration } from "./ValidateStateRegistration";

const valid: Record<string, string[]> = {
  AC: ["0100482300112"],
  AL: ["240000048"],
  AM: ["041939301", "000000019"],
  AP: ["030123459", "030170007", "030170011", "030190231"],
  BA: ["12345663", "061234557", "100000306"],
  CE: ["060000015", "101031050"],
  DF: ["0730000100109"],
  ES: ["999999990", "19"],
  GO: ["109876547", "101031051", "200000080"],
  MA: ["120000385"],
  MG: ["0623079040081"],
  MS: ["283115947"],
  MT: ["00130000019"],
  PA: ["159999995"],
  PB: ["060000015"],
  PE: ["032141840", "18100100000006", "00000000010031"],
  PI: ["012345679"],
  PR: ["1234567850"],
  RJ: ["99999993"],
  RN: ["200400401"],
  RO: ["00000000625213", "00000000001090"],
  RR: ["240066281"],
  RS: ["2243658792"],
  SC: ["251040852"],
  SE: ["271234563", "9271234563"],
  SP: ["110042490114", "110042490011"],
  TO: ["29010227836", "29990227836", "290227836"],
};
const cases = Object.entries(valid).flatMap(([state, numbers]) => numbers.map((number) => [state, number]));

test.each(cases)("%s gives out %s, and no other number that ends like it", (state, number) => {
  const isValid = (registration: string) => ValidateStateRegistration.isValid(registration, state);
  const others = [..."0123456789"].map((digit) => number.slice(0, -1) + digit);
  expect(others.filter(isValid)).toEqual([number]);
});

test.each([
  ["AC", 11],
  ["BA", 6],
  ["DF", 11],
  ["MG", 11],
  ["PE", 7],
  ["PR", 8],
  ["SP", 8],
])("%s has one more check digit, at %i", (state, place) => {
  const [number] = valid[state];
  const isValid = (registration: string) => ValidateStateRegistration.isValid(registration, state);
  const others = [..."0123456789"].flatMap((digit) =>
    [..."0123456789"].map((last) => number.slice(0, place) + digit + number.slice(place + 1, -1) + last),
  );
  expect(others.filter(isValid)).toEqual([number]);
});

test.each([
  [undefined, "SP"],
  ["", "SP"],
  ["000000000", "ES"],
  ["110.042.490.114", "SP"],
  ["P011004243002", "SP"],
  ["19", "es"],
  ["19", "XX"],
  ["19", undefined],
  ["000000005", "AM"],
  ["5", "PE"],
  // Numbers of other states, which begin differently.
  ["200400401", "AL"],
  ["060000015", "AP"],
  ["060000015", "MS"],
  ["060000015", "PA"],
  // Numbers with one digit too many, in states where some digits are not checked.
  ["99271234563", "SE"],
  ["299990227836", "TO"],
])("%s is not a registration of %s", (registration, state) => {
  expect(ValidateStateRegistration.isValid(registration, state)).toBe(false);
});
