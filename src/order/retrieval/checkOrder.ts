import type { App } from "../../app";
import { strangerRefusal } from "../../cart/service/checks";
import { readOrder } from "../../cart/service/loadOrder";
import type { CartCustomer } from "../../customer/CartCustomer";
import type { Visit } from "../../shell/Visit";
import type { Order } from "../Order";
import { checkPaymentLink } from "./checkPaymentLink";
import { donateOrder } from "./donateOrder";
import { reloadCustomer } from "./reloadCustomer";

/** An order that may come into the sale, as the back office has it now. */
export interface CheckedOrder {
  order: Order;
  /** Whom the sale gets. */
  customer?: CartCustomer | undefined;
}

/**
 * What orders that were found are asked before they come into the sale. Gives nothing when it ends here and the operator
 * knows: he said no, was warned, or an order was a donation. A failure carries the text to show.
 */
export async function checkOrders(
  app: App,
  visit: Visit,
  found: Order[],
): Promise<CheckedOrder[] | undefined> {
  const checked: CheckedOrder[] = [];
  for (const order of found) {
    const next = await checkOrder(app, visit, order);
    if (!next) return undefined;
    checked.push(next);
  }
  // Last of all: the customer of an order that doesn't come here can still pay by his link.
  for (const [place, { customer, order }] of checked.entries()) {
    const payable = await checkPaymentLink(app, visit, found[place] as Order);
    if (!payable) return undefined;
    checked[place] = { customer, order: { ...payable, customer: order.customer } };
  }
  return checked;
}

async function checkOrder(app: App, visit: Visit, found: Order): Promise<CheckedOrder | undefined> {
  readOrder(found);
  const checked = await reloadCustomer(app, visit, found);
  const { customer, order } = checked;
  if (app.customerService.isUserDoingSelfService(customer?.document))
    throw new Error("Proibido auto serviço");
  if (!(await showDonationItems(app, visit, order))) return undefined;
  if (isDonation(order)) {
    await donateOrder(app, visit, checked);
    return undefined;
  }
  const restriction = order.customer ? undefined : strangerRefusal(order.fiscalItems);
  if (!restriction) return checked;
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
