import type { App } from "../app";
import { isUnchanged } from "./changes";
import { linkPayment } from "./linkRules";
import type { Order } from "./Order";

/**
 * Has an order cancelled that was found as it stands here. Its link is closed first: who could pay by it would pay for
 * nothing. One that was paid or changed meanwhile stays as it is.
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
