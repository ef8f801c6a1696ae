import type { App } from "../../app";

/** Tells the operator when the sale loads this card already. Returns nothing when it does not. */
export function cardInSale(
  { alertService, cartService }: App,
  cardNumber: string,
): Promise<unknown> | undefined {
  const isKnown = cartService.cart.serviceItems.some(({ documentNumber }) => documentNumber === cardNumber);
  // `error` would log the whole card number.
  return isKnown
    ? alertService.show("Erro", `Cartão presente de número '${cardNumber}' já adicionado!`)
    : undefined;
}
