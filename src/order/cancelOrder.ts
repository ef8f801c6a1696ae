import type { App } from "../app";
import { isUnchanged } from "./changes";
import { linkPayment } from "./linkRules";
import type { Order } from "./Order";

/**
 * Cancels an order. Its payment link is closed first, so that nobody can pay for it any more. If the order was paid or
 * changed since it was found, it stays as it is, and this throws.
 */
export async function cancelOrder({ orderService, paymentLinkService }: App, found: Order): Promise<void> {
  const order = (await orderService.current(found)) ?? found;
  const link = linkPayment(order)?.paymentAuthorizationNSU;
  const outcome = link ? await paymentLinkService.outcome(`${link}`) : "closed";
  if (typeof outcome === "object" || !isUnchanged(order, found))
    throw new Error(
      `O pedido ${order.orderNumber} foi pago ou alterado nesse meio-tempo, e não foi cancelado.`,
    );
  if (outcome !== "closed") await paymentLinkService.disablePaymentLink(`${link}`);
  await orderService.updateAsync({ ...order, status: "CANCEL_REQUESTED" });
}
