/** A quantity as people write it: 1,5 M2. */
export function quantityText(quantity: number, unit?: string): string {
  const number = String(quantity).replace(".", ",");
  return unit ? `${number} ${unit}` : number;
}
