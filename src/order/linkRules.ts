import type { App } from "../app";
import type { Order, OrderPayment, OrderStatus } from "./Order";

const PAGAR_ME = "PAGAR_ME";

const descriptions: Record<string, string> = {
  NONE: "Nenhum",
  AUTHORIZED: "Autorizado",
  UNDONE: "Desfeito",
  CONFIRMED: "Pago",
  CANCELED: "Cancelado",
  IN_PROGRESS: "Processando",
};

/** The order's payment by link. If there are several, the first one. */
export function linkPayment({ orderPayments }: Order): OrderPayment | undefined {
  return orderPayments?.find(({ paymentCodeMethod }) => paymentCodeMethod === "PAYMENT_LINK");
}

/** The state of a payment, as the operator reads it. */
export function getPaymentStateDescription(state: string | undefined): string {
  return descriptions[state ?? ""] ?? "Sem informação";
}

/** The state of the order's payment link. Undefined when there is no link or its state is not known. */
export function getFirstPaymentLinkDesc(order: Order): string | undefined {
  const state = linkPayment(order)?.paymentState;
  return state && getPaymentStateDescription(state);
}

/** Whether the provider of payment links reports their state. Only one does. */
export function tellsLinkState({ configService }: App): boolean {
  return configService.config.business.paymentlink_service_provider === PAGAR_ME;
}

/** Whether the link can't be used to pay any more. */
export function isLinkOver({ paymentState }: OrderPayment): boolean {
  return ["CANCELED", "ERROR", "NONE"].includes(paymentState ?? "");
}

/** The statuses in which this order can be loaded here. */
export function loadableStatuses(app: App, order: Order): OrderStatus[] {
  const link = linkPayment(order);
  const statuses: OrderStatus[] = ["READY_TO_PACK", "ON_HOLD"];
  if (!link) return [...statuses, "CHECKOUT"];
  if (!tellsLinkState(app)) return statuses;
  if (isLinkOver(link)) return [...statuses, "CHECKOUT"];
  return link.paymentState === "IN_PROGRESS" ? [...statuses, "PAYMENT"] : statuses;
}

/** Whether the order is shown in search results. An order with a payment link needs a known state of the link. */
export function isListed(app: App, order: Order): boolean {
  const link = linkPayment(order);
  return !link || !tellsLinkState(app) || Boolean(link.paymentState);
}
