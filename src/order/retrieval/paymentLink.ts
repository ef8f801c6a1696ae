import type { App } from "../../app";
import type { Visit } from "../../shell/Visit";
import { checkUnchanged } from "../changes";
import { getPaymentStateDescription, isLinkOver, linkPayment, tellsLinkState } from "../linkRules";
import type { Order, OrderPayment } from "../Order";

/**
 * Asks the operator whether the order's payment link may be closed, so that the customer can't pay twice. Returns false
 * when the operator refuses. Throws with the reason when the state of the link doesn't allow to load the order.
 */
export async function mayCloseLink(app: App, visit: Visit, order: Order): Promise<boolean> {
  const link = linkPayment(order);
  if (!link) return true;
  const { status } = order;
  if (tellsLinkState(app) && !link.paymentState)
    throw new Error("Link de Pagamento não possui Status definido");
  if (status !== "CHECKOUT" && status !== "PAYMENT") return true;
  const isOpen = status === "PAYMENT";
  if (!tellsLinkState(app))
    throw new Error(
      `Apenas Pedidos com Link de Pagamento da Pagar.me suportam resgate com o Status do ${isOpen ? "Pedidos" : "Pedido"} '${status}'`,
    );
  if (isOpen ? link.paymentState !== "IN_PROGRESS" : !isLinkOver(link))
    throw stateRefusal(order, link.paymentState);
  const question = "O link de pagamento será cancelado, deseja continuar?";
  return !isOpen || visit.here(app.alertService.confirm(question));
}

/** Closes the order's payment link, if the order waits for it. Returns the order as it is then. */
export async function closeLink(app: App, order: Order): Promise<Order> {
  const { busy, orderService, paymentLinkService } = app;
  const link = linkPayment(order);
  if (!link || order.status !== "PAYMENT") return order;
  const number = `${link.paymentAuthorizationNSU}`;
  let doing = "Cancelando Link de Pagamento...";
  return busy.during(
    () => doing,
    async () => {
      // The customer may have paid since the order was found.
      const outcome = await paymentLinkService.outcome(number);
      if (typeof outcome === "object") throw stateRefusal(order, "CONFIRMED");
      if (outcome !== "closed") await paymentLinkService.disablePaymentLink(number);
      // Another terminal may have closed the link, to take the payment itself.
      else checkUnchanged((await orderService.current(order)) ?? order, order);
      doing = "Atualizando Pedido...";
      const orderPayments = order.orderPayments?.map(
        (payment): OrderPayment => (payment === link ? { ...payment, paymentState: "CANCELED" } : payment),
      );
      return orderService.update({ ...order, orderPayments: orderPayments ?? [], status: "CHECKOUT" });
    },
  );
}

function stateRefusal({ status }: Order, state: string | undefined): Error {
  return new Error(
    `O pedido não pode ser resgatado, Status do Link de Pagamento '${getPaymentStateDescription(state)}' não permite resgate para pedidos com Status '${status}'`,
  );
}
