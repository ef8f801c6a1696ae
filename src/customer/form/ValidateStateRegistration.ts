import { complement, weightedSum } from "../../foundation/checkDigits";

type Rule = (registration: string) => boolean;

interface Shape {
  start?: string;
  /** The number of check digits at the end. Each checks all digits before it. */
  checkDigits?: number;
  highestWeight?: number;
  /** Calculates a check digit from the weighted sum of the digits before it. */
  digitOf?(sum: number, digits: string): number;
}

const remainder = (sum: number) => (sum % 11) % 10;
const timesTen = (sum: number) => remainder(10 * sum);

const rules = new Map<string | undefined, Rule>([
  ["AC", withDigits(13, { checkDigits: 2 })],
  ["AL", withDigits(9, { start: "24", digitOf: timesTen })],
  ["AM", withDigits(9, { digitOf: (sum) => (sum < 11 ? 11 - sum : complement(sum)) })],
  ["AP", withDigits(9, { start: "03", digitOf: digitOfAP })],
  ["BA", isValidBA],
  ["CE", withDigits(9)],
  ["DF", withDigits(13, { checkDigits: 2 })],
  ["ES", withDigits(9)],
  ["GO", withDigits(9, { digitOf: digitOfGO })],
  ["MA", withDigits(9)],
  ["MG", isValidMG],
  ["MS", withDigits(9, { start: "28" })],
  ["MT", withDigits(11)],
  ["PA", withDigits(9, { start: "15" })],
  ["PB", withDigits(9)],
  ["PE", isValidPE],
  ["PI", withDigits(9)],
  ["PR", withDigits(10, { checkDigits: 2, highestWeight: 7 })],
  ["RJ", withDigits(8, { highestWeight: 7 })],
  ["RN", withDigits(9, { digitOf: timesTen })],
  ["RO", withDigits(14)],
  ["RR", withDigits(9, { digitOf: (_sum, digits) => weighed(digits, [1, 2, 3, 4, 5, 6, 7, 8]) % 9 })],
  ["RS", withDigits(10)],
  ["SC", withDigits(9)],
  ["SE", isValidSE],
  ["SP", isValidSP],
  ["TO", isValidTO],
]);

/** Checks the numbers under which the states register companies. */
export const ValidateStateRegistration = {
  /** Whether the number is valid in this state. It has to be typed without points and hyphens. */
  isValid(registration: string | undefined, state: string | undefined): boolean {
    const isNumber = registration !== undefined && /^0*[1-9]\d*$/.test(registration);
    return isNumber && (rules.get(state)?.(registration) ?? false);
  },
};

/** A rule for numbers of this length. Shorter ones lack their zeros at the left. */
function withDigits(length: number, shape: Shape = {}): Rule {
  const { start = "", checkDigits = 1, highestWeight = 9, digitOf = complement } = shape;
  return (registration) => {
    const digits = registration.padStart(length, "0");
    if (digits.length > length || !digits.startsWith(start)) return false;
    const ends = Array.from({ length: checkDigits }, (_, place) => length - checkDigits + place);
    return ends.every((end) => {
      const sum = weightedSum(digits.slice(0, end), 2, highestWeight);
      return Number(digits[end]) === digitOf(sum, digits);
    });
  };
}

/** The weighted sum of the first digits. */
function weighed(digits: string, weights: number[]): number {
  return weights.reduce((sum, weight, place) => sum + weight * Number(digits[place]), 0);
}

function digitOfAP(sum: number, digits: string): number {
  const number = Number(digits.slice(0, 8));
  const isOld = number > 3000000 && number < 3017001;
  const isLater = number > 3017000 && number < 3019023;
  const digit = 11 - ((sum + (isOld ? 5 : isLater ? 9 : 0)) % 11);
  if (digit === 11) return isLater ? 1 : 0;
  return digit % 10;
}

function digitOfGO(sum: number, digits: string): number {
  const number = Number(digits.slice(0, 8));
  return sum % 11 === 1 && number > 10103104 && number < 10119998 ? 1 : complement(sum);
}

/** The last digit checks the first seven. The one before it checks all others. */
function isValidBA(registration: string): boolean {
  const digits = registration.padStart(9, "0").replace(/(.)(.)$/, "$2$1");
  const modulus10 = (sum: number) => (10 - (sum % 10)) % 10;
  const digitOf = "679".includes(digits[1]) ? complement : modulus10;
  return withDigits(9, { checkDigits: 2, digitOf })(digits);
}

/** The last digit but one checks the digits of the products: a product of 14 counts as 1 + 4. */
function isValidMG(registration: string): boolean {
  const digits = registration.padStart(13, "0");
  const products = [...`${digits.slice(0, 3)}0${digits.slice(3, 11)}`].map(
    (digit, place) => Number(digit) * (1 + (place % 2)),
  );
  const sum = [...products.join("")].reduce((total, digit) => total + Number(digit), 0);
  return Number(digits[11]) === (10 - (sum % 10)) % 10 && withDigits(13, { highestWeight: 11 })(digits);
}

/** Numbers with up to nine digits are of the current kind, longer ones of the old kind. */
function isValidPE(registration: string): boolean {
  if (registration.length <= 9) return withDigits(9, { checkDigits: 2 })(registration);
  const digitOf = (_sum: number, digits: string) =>
    (11 - (weighed(digits, [5, 4, 3, 2, 1, 9, 8, 7, 6, 5, 4, 3, 2]) % 11)) % 10;
  return withDigits(14, { digitOf })(registration);
}

/** In numbers with ten digits the first one is not checked. */
function isValidSE(registration: string): boolean {
  return withDigits(9)(registration.length === 10 ? registration.slice(1) : registration);
}

/** The ninth digit is a check digit of the eight before it. */
function isValidSP(registration: string): boolean {
  const digits = registration.padStart(12, "0");
  return (
    Number(digits[8]) === remainder(weighed(digits, [1, 3, 4, 5, 6, 7, 8, 10])) &&
    withDigits(12, { highestWeight: 10, digitOf: remainder })(digits)
  );
}

/** In numbers with eleven digits, the third and the fourth are the kind of company. They are not checked. */
function isValidTO(registration: string): boolean {
  if (registration.length <= 9) return withDigits(9)(registration);
  return withDigits(9)(registration.padStart(11, "0").replace(/^(..)../, "$1"));
}
