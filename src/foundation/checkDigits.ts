/**
 * Adds up the digits, each times its weight. From right to left the weights rise from `first` to `last`, then start
 * again.
 */
export function weightedSum(digits: string, first: number, last: number): number {
  let sum = 0;
  for (let place = 0; place < digits.length; place++) {
    sum += Number(digits[digits.length - 1 - place]) * (first + (place % (last - first + 1)));
  }
  return sum;
}

/** The check digit of most documents, calculated from their `weightedSum`. */
export function complement(sum: number): number {
  return sum % 11 < 2 ? 0 : 11 - (sum % 11);
}
