import { MathUtils } from "../../foundation/MathUtils";
import type { FreightQuote } from "../../order/FreightService";
import type { CartCtrl } from "../CartCtrl";

/** Leads to the ways in which the products can get to the customer. */
export async function chooseFulfillments(this: CartCtrl): Promise<void> {
  const { alertService, utilService } = this.app;
  const { customer, deliveryAddress } = this.cart;
  if (!customer?.document || !customer.name) {
    await alertService.error(
      "Para realizar Showrooming é necessário identificar o cliente, ou informar ao menos o seu Nome e CPF!",
    );
  } else if (!isPickup(this) && !deliveryAddress.zipCode) {
    await alertService.error("CEP não foi informado!");
  } else {
    const freightQuote = await searchOptions(this);
    if (freightQuote)
      await utilService.navigateWithoutHistory("calderine.showroomingfulfillments", { freightQuote });
  }
}

/**
 * Asks how all products that don't leave with the customer can get to him. Nothing when that failed or there is no
 * way, as the operator then knows.
 */
export async function searchOptions(
  ctrl: CartCtrl,
  onNoWay: () => void = () => {},
): Promise<FreightQuote[] | undefined> {
  const { alertService, busy, cartService, freightService } = ctrl.app;
  const { deliveryAddress, totalDiscount, totalValue } = ctrl.cart;
  const { zipCode = "" } = deliveryAddress;
  const shownZipCode = zipCode.replace(/^(\d{2})(\d{3})(\d{3}).*/, "$1.$2-$3");
  const value = MathUtils.subtract(totalValue, totalDiscount);
  const items = cartService.getShowroomingItems();
  const [waiting, noWay, search] = isPickup(ctrl)
    ? [
        "Consultando lojas disponíveis para retirada dos produtos...",
        "Nenhuma loja disponível para entrega de todos os produtos do carrinho!",
        freightService.searchItemListByStore(value, items),
      ]
    : [
        `Consultando opções de entrega para o CEP '${shownZipCode}'...`,
        `Não existem mais opções de entrega para os itens atuais do carrinho no CEP: '${shownZipCode}'.`,
        freightService.searchItemListByZipcode(zipCode, value, items),
      ];
  try {
    const quotes = await ctrl.visit.here(busy.during(waiting, search));
    const groups = quotes.flatMap((quote) => quote.groups?.[0] ?? []);
    if (isPickup(ctrl)) for (const group of groups) group.shipments = [];
    if (groups.some(({ pickups, shipments }) => pickups?.length || shipments?.length)) return quotes;
    alertService.error(noWay);
    onNoWay();
  } catch (failure) {
    alertService.restError(failure, "Erro ao consultar opções de entrega!");
  }
  return undefined;
}

function isPickup({ cart }: CartCtrl): boolean {
  return cart.showroomingInfo.searchOption === "pickup_in_store";
}
