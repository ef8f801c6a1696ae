/** An amount as screens and answers hold it; nothing, an empty text and false count as 0. */
type Operand = number | string | false | null | undefined;

const DEFAULT_SCALE = 2;

/**
 * Money and quantities on plain numbers, rounded half up. The scale is the number of decimals: 2 for money,
 * 3 for quantities; 0 also means 2.
 */
export const MathUtils = {
  add: (a: Operand, b: Operand, scale?: number): number => settle(read(a) + read(b), scale),
  subtract: (a: Operand, b: Operand, scale?: number): number => settle(read(a) - read(b), scale),
  multiply: (a: Operand, b: Operand, scale?: number): number => settle(read(a) * read(b), scale),
  divide: (a: Operand, b: Operand, scale?: number): number => settle(read(a) / read(b), scale),

  round: (value: Operand, scale?: number): number => roundHalfUp(read(value || 0), scale),

  /** Cuts the decimals beyond the scale, toward zero. */
  trunc(value: Operand, scale?: number): number {
    const number = read(value || 0);
    const text = String(number);
    const point = text.indexOf(".");
    if (text.includes("e-")) return 0;
    if (point < 0 || text.includes("e+")) return number;
    return Number(text.slice(0, point + 1 + (scale || DEFAULT_SCALE)));
  },
};

function read(value: Operand): number {
  if (typeof value === "number") return value;
  return value ? Number.parseFloat(value) : 0;
}

/** Removes the error of binary fractions before rounding, so that 0.1 + 0.2 is 0.3. */
function settle(result: number, scale?: number): number {
  return roundHalfUp(Number(result.toPrecision(12)), scale);
}

function roundHalfUp(value: number, scale?: number): number {
  const decimals = scale || DEFAULT_SCALE;
  const factor = 10 ** decimals;
  return Number((Math.round((value + Number.EPSILON) * factor) / factor).toFixed(decimals));
}
