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

/** What has become of an order, for the operator; nothing of what he has no use for. */
export function statusLabel(status: OrderStatus | undefined): string | undefined {
  return status && labels[status];
}
