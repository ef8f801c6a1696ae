import type { App } from "../../app";
import { groupsOf } from "../../catalog/HeldStock";
import { isRefusal } from "../../foundation/failures";
import type { Order } from "../../order/Order";
import type { ClosingRoad, ClosingStep } from "../ClosingService";
import { confirmPayments } from "./confirmPayments";

interface OrderClosing {
  orderNumber: string | undefined;
  /** It still has to hear of its link, which the customer gets afterwards. */
  order?: Order;
}

// Given up, the operator goes back on the way of his screen.
const leave = () => ({ notice: true, after: async () => {} });

/** The back office has the sale as an order, which a link will pay: whatever else has paid counts from now on. */
export function orderRoad(app: App): ClosingRoad<OrderClosing> {
  const confirm = confirmPayments<OrderClosing>(app, leave);
  return {
    steps: {
      update: update(app),
      confirmPayments: {
        ...confirm,
        async run(closing) {
          // Whoever looks after the order looks after its link.
          await app.paymentProcessor.forget(
            ({ nsu, type }) => nsu === closing.nsu && type === "PAYMENT_LINK",
          );
          await confirm.run(closing);
          // After a new sign-in the cart knows nothing of its stock.
          await app.heldStock.forget(groupsOf(closing.data.order?.fiscalItems ?? []));
          if (closing._isResumed) tell(app, closing.data);
          else await app.heldStock.leaveToOrder();
        },
      },
    },
  };
}

/** To an operator who saw the sale end half way, and would sell it again. */
function tell({ alertService }: App, { order, orderNumber }: OrderClosing): void {
  const unsent = order ? " O link não foi enviado ao cliente." : "";
  alertService.info(`O Pedido '${orderNumber}' da venda interrompida espera o pagamento por link.${unsent}`);
}

function update(app: App): ClosingStep<OrderClosing> {
  return {
    repeatable: true,
    async run({ data: { order } }) {
      if (order) await app.orderService.update(order);
    },
    async failed(session, closing, failure) {
      // It has its link: only the device could not remember that.
      if (!closing.data.order) return "goOn";
      await session.here(app.alertService.restError(failure));
      if (!closing._isResumed) return leave();
      // The order stands without its link, and can get another.
      if (closing._isLastTry || isRefusal(failure)) return "goOn";
      closing._isLastTry = true;
      return "again";
    },
  };
}
