export interface MoneyFormat {
  locale?: string;
  moeda?: string;
  digitosfracao?: number;
}

const formats = new Map<string, Intl.NumberFormat>();

/** Writes an amount as R$ 1.234,56, and an unknown one as "--". */
export function formatMoney(
  amount: number,
  { locale = "pt-BR", moeda = "BRL", digitosfracao = 2 }: MoneyFormat = {},
): string {
  const name = `${locale} ${moeda} ${digitosfracao}`;
  let format = formats.get(name);
  if (!format) {
    const options = { style: "currency", currency: moeda, minimumFractionDigits: digitosfracao } as const;
    format = new Intl.NumberFormat(locale, options);
    formats.set(name, format);
  }
  return Number.isNaN(Number(amount)) ? "--" : format.format(amount);
}

export interface MoneyBounds {
  valormin?: number;
  valormax?: number;
}

/** The amount after a keystroke: the digits of the text as cents. Outside the bounds the old amount stays. */
export function keyedMoney<Old>(
  text: string,
  old: Old,
  { valormin = 0, valormax = 9999999.99, digitosfracao = 2 }: MoneyBounds & MoneyFormat = {},
): number | Old {
  const amount = digitsOf(text) / 10 ** digitosfracao;
  return amount >= wholeCents(valormin) && amount <= wholeCents(valormax) ? amount : old;
}

/** The percentage after a keystroke, without decimals and at most `maxvalue`. */
export function keyedPercentage(text: string, maxvalue = 100): number {
  const [whole = ""] = text.split(/[,.]/);
  return Math.min(digitsOf(whole), wholeCents(maxvalue));
}

function digitsOf(text: string): number {
  return Number(text.replace(/\D/g, ""));
}

/** Rounds to whole cents; half a cent goes up. */
function wholeCents(amount: number): number {
  return Math.round(amount * 100) / 100;
}
