import type { App } from "../../app";
import type { Screen } from "../../shell/Screens";
import { checkUnchanged, isUnchanged, ordersIn } from "../changes";
import type { Order } from "../Order";
import { checkPaymentLink } from "./checkPaymentLink";

/**
 * To be called before the sale is paid: another till may have its orders, too. A link that one of them has by now is closed
 * first, as when an order is loaded. An order that was made of the sale without an answer is cancelled. False: the sale can't
 * be paid yet, and the operator knows why.
 */
export async function checkAgain(app: App): Promise<boolean> {
  const { alertService, busy, cartService, orderService, screens } = app;
  const { currentOrder } = cartService.cart;
  const loaded = ordersIn(cartService.cart);
  if (!loaded.length && !orderService.request.isUnanswered) return true;
  const { visit } = screens.current as Screen;
  // What becomes of orders that are merged is the back office's matter.
  const isMerged = currentOrder !== undefined && !loaded.includes(currentOrder);
  const cancel = (order: Order) => orderService.updateAsync({ ...order, status: "CANCEL_REQUESTED" });
  try {
    await visit.here(busy.during("Por favor, aguarde...", orderService.request.giveUp(cancel)));
    for (const order of loaded) {
      const now = await visit.here(busy.during("Por favor, aguarde...", orderService.current(order)));
      if (!now || isUnchanged(now, order, isMerged)) continue;
      const payable = await checkPaymentLink(app, visit, now);
      if (!payable) return false;
      checkUnchanged(payable, order, isMerged);
    }
    return true;
  } catch (failure) {
    alertService.restError(failure, "Não foi possível conferir o pedido. Tente novamente.");
    return false;
  }
}
