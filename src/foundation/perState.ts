import { isNumeric, piecesOf, textOf } from "./values";

/**
 * Settings that differ by state come as one text, such as "SP=5000;RJ=8000.50".
 * The first entry of the state counts; entries without exactly one "=" don't.
 */
export function valuesOfState(list: unknown, state: string | undefined): string[] {
  return piecesOf(textOf(list), ";")
    .map((entry) => piecesOf(entry, "="))
    .filter((parts) => parts.length === 2 && parts[0]?.toUpperCase() === state)
    .map(([, value]) => value ?? "");
}

/** The first number given for the state, otherwise `standard`. Values that are no numbers are reported to `note`. */
export function numberOfState(
  list: unknown,
  state: string | undefined,
  standard: number,
  note: (text: string) => void,
): number {
  for (const value of valuesOfState(list, state)) {
    if (isNumeric(value)) return Number(value);
    note(`Valor inválido para UF ${state}: ${value}. Utilizando valor default ${standard}.`);
  }
  return standard;
}
