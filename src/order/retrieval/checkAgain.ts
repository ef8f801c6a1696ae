import type { App } from "../../app";
import type { Screen } from "../../shell/Screens";
import { checkUnchanged, isUnchanged } from "../changes";
import { originalOrders } from "../loadedOrders";
import type { Order } from "../Order";
import { closeLink, mayCloseLink } from "./paymentLink";

/**
 * Checks the loaded orders again. Call it before the sale is paid: another terminal may have changed or paid them. If
 * an order has got a payment link since, the link is closed first. An order that was made of this sale without an
 * answer is cancelled, unless the back office still doesn't answer. Returns false, after telling the operator, when the
 * sale can't be paid yet.
 */
export async function checkAgain(app: App): Promise<boolean> {
  const { alertService, busy, cartService, logService, orderService, screens } = app;
  const { currentOrder } = cartService.cart;
  const loaded = originalOrders(cartService.cart);
  if (!loaded.length && !orderService.request.isUnanswered) return true;
  const { visit } = screens.current as Screen;
  // For merged orders only the payments are compared: the back office decides about the rest.
  const isMerged = currentOrder !== undefined && !loaded.includes(currentOrder);
  const cancel = (order: Order) => orderService.updateAsync({ ...order, status: "CANCEL_REQUESTED" });
  const givenUp = orderService.request.giveUp(cancel).catch((failure) => logService.error(failure));
  await visit.here(busy.during("Por favor, aguarde...", givenUp));
  try {
    for (const order of loaded) {
      const now = await visit.here(busy.during("Por favor, aguarde...", orderService.current(order)));
      if (!now || isUnchanged(now, order, isMerged)) continue;
      if (!(await mayCloseLink(app, visit, now))) return false;
      checkUnchanged(await visit.here(closeLink(app, now)), order, isMerged);
    }
    return true;
  } catch (failure) {
    alertService.restError(failure, "Não foi possível conferir o pedido. Tente novamente.");
    return false;
  }
}
