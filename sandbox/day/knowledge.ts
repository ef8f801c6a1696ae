import type { Dice } from "../dice";
import type { Control } from "./sight";

/** What an operator writes into a field, by what stands beside it. */
const answers: [RegExp, string[]][] = [
  [/senha/i, ["1234"]],
  [/usuário|autorizador/i, ["supervisor"]],
  [/CPF|Documento/, ["52998224725", "11144477735", "12345678909"]],
  [/CPR|cartão/i, ["700100000000000000016", "700100000000000000027"]],
  [/código de barras/i, ["603628010000000000119", "603628010000000000226"]],
  [/Conveniado/, ["1007"]],
  [/IMEI/, ["490154203237518", "356938035643809", "352099001761481"]],
  [/Lote/, ["L100", "V2701"]],
  [/valor/i, ["5000"]],
  [/código/i, ["1001", "1002"]],
  [/CEP/, ["01310100"]],
];

export function knownAnswer({ kind, name, options }: Control, dice: Dice): string | undefined {
  if (kind === "choice") return undefined;
  const known = answers.find(([field]) => field.test(name));
  return known && dice.pick(known[1]);
}
