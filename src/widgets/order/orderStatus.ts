import type { OrderStatus } from "../../order/Order";

const labels: Partial<Record<OrderStatus, string>> = {
  READY_TO_PACK: "PRONTO PARA EMBALAGEM",
  PAYMENT: "AGUARDANDO PAGAMENTO",
  CANCELED: "CANCELADO",
  CANCEL_REQUESTED: "CANCELAMENTO SOLICITADO",
  DELIVERED: "ENTREGUE",
  CHECKOUT: "LIBERADO CAIXA",
  PAID: "PAGAMENTO APROVADO",
};

/** The name of an order's state. Nothing for states that don't matter to the operator. */
export function statusLabel(status: OrderStatus | undefined): string | undefined {
  return status && labels[status];
}
