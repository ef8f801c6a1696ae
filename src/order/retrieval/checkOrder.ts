import type { App } from "../../app";
import { strangerRefusal } from "../../cart/service/checks";
import { readOrder } from "../../cart/service/loadOrder";
import type { Visit } from "../../shell/Visit";
import type { Order } from "../Order";
import { donateOrder } from "./donateOrder";
import { reloadCustomer } from "./reloadCustomer";

/**
 * The checks for every order before it is loaded into the sale. Returns this very order, which then has the current data
 * of its customer, or undefined when it isn't loaded: the operator has refused, has read a warning, or the order was a
 * donation. Throws with the text to show.
 */
export async function checkOrder(app: App, visit: Visit, order: Order): Promise<Order | undefined> {
  readOrder(order);
  const customer = await reloadCustomer(app, visit, order);
  if (app.customerService.isUserDoingSelfService(customer?.document))
    throw new Error("Proibido auto serviço");
  if (!(await showDonationItems(app, visit, order))) return undefined;
  if (isDonation(order)) {
    await donateOrder(app, visit, order, customer);
    return undefined;
  }
  const restriction = customer ? undefined : strangerRefusal(order.fiscalItems);
  if (!restriction) return Object.assign(order, { customer });
  await visit.here(app.alertService.warn(restriction));
  return undefined;
}

export function isDonation({ donationItems, fiscalItems, nonFiscalItems }: Order): boolean {
  return Boolean(donationItems?.length) && !fiscalItems?.length && !nonFiscalItems?.length;
}

/** Shows what is given away with the order. Returns false when the operator doesn't want to continue. */
async function showDonationItems({ fields, popups }: App, visit: Visit, order: Order): Promise<boolean> {
  const items = order.donationItems ?? [];
  if (!items.length) return true;
  const list = items.map((item) => ({
    name: item.productDescription,
    code: `Cód.: ${fields.getItemDisplayCode(item)}`,
  }));
  const popup = popups.show<boolean>({
    title: "Itens de doação nessa operação:",
    view: "views/list-generic",
    ctrl: { list, lines: [{ field: "name" }, { field: "code" }] },
    buttons: [
      { text: "Cancelar", cancel: true },
      { text: "Ok", main: true, answer: true },
    ],
  });
  visit.onEnd(() => popup.close());
  return (await visit.here(popup)) === true;
}
