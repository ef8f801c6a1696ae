/** A quantity as people write it: 1,5. */
export function quantityText(quantity: number): string {
  return String(quantity).replace(".", ",");
}
