/** A card that a customer may have with him. */
export interface Card {
  name: string;
  number: string;
  brand: string;
  /** The reader reads its stripe, and so knows only the number. */
  hasStripe?: boolean;
  /** The reader can't read it, and asks the operator to type it. */
  isTyped?: boolean;
}

export const bankCard: Card = { name: "Cartão do banco", number: "4242420000004242", brand: "VISA" };
export const storeCard: Card = { name: "Cartão da loja", number: "6060110000000017", brand: "HALVIX" };

export const cards: Card[] = [
  bankCard,
  { ...bankCard, name: "Cartão do banco, sem chip", isTyped: true },
  storeCard,
  { ...storeCard, name: "Cartão da loja, tarja", hasStripe: true },
  { name: "Cartão presente", number: "8800110000000025", brand: "HALVIX" },
  { name: "Cartão presente de outra rede", number: "6370950000000033", brand: "OUTRA" },
];

export function trackOf({ number, hasStripe }: Card): string {
  return hasStripe ? number : `${number}=29121010000000000000`;
}
