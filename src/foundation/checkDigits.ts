/** Weights count up from the first to the last one, from right to left, and start again after it. */
export function weightedSum(digits: string, first: number, last: number): number {
  let sum = 0;
  for (let place = 0; place < digits.length; place++) {
    sum += Number(digits[digits.length - 1 - place]) * (first + (place % (last - first + 1)));
  }
  return sum;
}

/** The check digit that most documents take from such a sum. */
export function complement(sum: number): number {
  return sum % 11 < 2 ? 0 : 11 - (sum % 11);
}
