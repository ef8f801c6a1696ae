import type { App } from "../app";
import { isUnchanged } from "./changes";
import { linkPayment } from "./linkRules";
import type { Order } from "./Order";

/**
 * Cancels an order. Its payment link is closed first, so that nobody can pay for it any more. If the order was paid or
 * changed since it was found, it stays as it is, and this throws. A link that can't be asked about or closed keeps no order
 * open.
 */
export async function cancelOrder(
  { logService, orderService, paymentLinkService }: App,
  found: Order,
): Promise<void> {
  const order = (await orderService.current(found)) ?? found;
  const link = linkPayment(order)?.paymentAuthorizationNSU;
  const outcome =
    link && (await paymentLinkService.outcome(`${link}`).catch((failure) => logService.warn(failure)));
  if (typeof outcome === "object" || !isUnchanged(order, found))
    throw new Error(
      `O pedido ${order.orderNumber} foi pago ou alterado nesse meio-tempo, e não foi cancelado.`,
    );
  if (link && outcome !== "closed") await paymentLinkService.giveUpLink(`${link}`);
  await orderService.updateAsync({ ...order, status: "CANCEL_REQUESTED" });
}
