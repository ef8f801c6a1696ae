import type { App } from "../../app";
import { strangerRefusal } from "../../cart/service/checks";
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
 * What every order that was found is asked before it comes into the sale. Gives nothing when it ends here and the operator
 * knows: he said no, was warned, or the order was a donation. A failure carries the text to show.
 */
export async function checkOrder(app: App, visit: Visit, found: Order): Promise<CheckedOrder | undefined> {
  const current = await checkPaymentLink(app, visit, found);
  if (!current) return undefined;
  const checked = await reloadCustomer(app, visit, current);
  const { customer, order } = checked;
  if (app.customerService.isUserDoingSelfService(customer?.document))
    throw new Error("Proibido auto serviço");
  if (!(await showDonationItems(app, visit, order))) return undefined;
  if (isDonation(order)) {
    await donateOrder(app, visit, checked);
    return undefined;
  }
  return (await visit.here(validateOrderProducts(app, order))) ? checked : undefined;
}

/** Whether the order may be sold to its customer. If not, the operator was warned. */
export async function validateOrderProducts({ alertService }: App, order: Order): Promise<boolean> {
  const { customer, fiscalItems } = order;
  const restriction = customer ? undefined : strangerRefusal(fiscalItems);
  if (restriction) await alertService.warn(restriction);
  return !restriction;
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
