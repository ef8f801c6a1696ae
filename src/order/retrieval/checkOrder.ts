import type { App } from "../../app";
import { strangerRefusal } from "../../cart/service/checks";
import { readOrder } from "../../cart/service/loadOrder";
import type { CartCustomer } from "../../customer/CartCustomer";
import type { Visit } from "../../shell/Visit";
import type { Order } from "../Order";
import { donateOrder } from "./donateOrder";
import { reloadCustomer } from "./reloadCustomer";

/** An order that may come into the sale, as the back office has it. */
export interface CheckedOrder {
  order: Order;
  /** Whom the sale gets: with what is known of him now. */
  customer?: CartCustomer | undefined;
}

/**
 * What every order that was found is asked before it comes into the sale. Gives nothing when it ends here and the operator
 * knows: he said no, was warned, or the order was a donation. A failure carries the text to show.
 */
export async function checkOrder(app: App, visit: Visit, order: Order): Promise<CheckedOrder | undefined> {
  readOrder(order);
  const customer = await reloadCustomer(app, visit, order);
  if (app.customerService.isUserDoingSelfService(customer?.document))
    throw new Error("Proibido auto serviço");
  if (!(await showDonationItems(app, visit, order))) return undefined;
  if (isDonation(order)) {
    await donateOrder(app, visit, { customer, order });
    return undefined;
  }
  const restriction = customer ? undefined : strangerRefusal(order.fiscalItems);
  if (!restriction) return { customer, order };
  await visit.here(app.alertService.warn(restriction));
  return undefined;
}

function isDonation({ donationItems, fiscalItems, nonFiscalItems }: Order): boolean {
  return Boolean(donationItems?.length) && !fiscalItems.length && !nonFiscalItems?.length;
}

/** What is given away with the order. False: the operator won't go on. */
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
