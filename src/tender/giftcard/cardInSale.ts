import type { App } from "../../app";

/** What the operator reads when this card is loaded in the sale already; nothing when it is not. */
export function cardInSale({ cartService }: App, cardNumber: string): string | undefined {
  const isKnown = cartService.cart.serviceItems.some(({ documentNumber }) => documentNumber === cardNumber);
  return isKnown ? `Cartão presente de número '${cardNumber}' já adicionado!` : undefined;
}
