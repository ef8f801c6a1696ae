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

/** The order's payment by link; of several, the first. */
export function linkPayment({ orderPayments }: Order): OrderPayment | undefined {
  return orderPayments?.find(({ paymentCodeMethod }) => paymentCodeMethod === "PAYMENT_LINK");
}

/** For the operator. */
export function getPaymentStateDescription(state: string | undefined): string {
  return descriptions[state ?? ""] ?? "Sem informação";
}

/** What has become of the order's link; nothing where there is none, or nobody knows. */
export function getFirstPaymentLinkDesc(order: Order): string | undefined {
  const state = linkPayment(order)?.paymentState;
  return state && getPaymentStateDescription(state);
}

/** Only this provider tells what becomes of a link. */
export function tellsLinkState({ configService }: App): boolean {
  return configService.config.business.paymentlink_service_provider === PAGAR_ME;
}

/** Nobody can pay through the link any more. */
export function isLinkOver({ paymentState }: OrderPayment): boolean {
  return ["CANCELED", "ERROR", "NONE"].includes(paymentState ?? "");
}

/** In which of its states the order can be loaded here. */
export function loadableStatuses(app: App, order: Order): OrderStatus[] {
  const link = linkPayment(order);
  const statuses: OrderStatus[] = ["READY_TO_PACK", "ON_HOLD"];
  if (!link) return [...statuses, "CHECKOUT"];
  if (!tellsLinkState(app)) return statuses;
  if (isLinkOver(link)) return [...statuses, "CHECKOUT"];
  return link.paymentState === "IN_PROGRESS" ? [...statuses, "PAYMENT"] : statuses;
}

/** Whether a search shows it: the state of its link, where there is one, has to be known. */
export function isListed(app: App, order: Order): boolean {
  const link = linkPayment(order);
  return !link || !tellsLinkState(app) || Boolean(link.paymentState);
}
