import type { App } from "../../app";

/** Tells the operator of a card that is loaded in the sale already; gives nothing when it is not. */
export function cardInSale(
  { alertService, cartService }: App,
  cardNumber: string,
): Promise<unknown> | undefined {
  const isKnown = cartService.cart.serviceItems.some(({ documentNumber }) => documentNumber === cardNumber);
  // `error` would write the whole number into the log.
  return isKnown
    ? alertService.show("Erro", `Cartão presente de número '${cardNumber}' já adicionado!`)
    : undefined;
}
