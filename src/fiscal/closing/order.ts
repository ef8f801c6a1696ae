import type { App } from "../../app";
import { isRefusal } from "../../foundation/failures";
import type { Order } from "../../order/Order";
import type { ClosingRoad, ClosingStep } from "../ClosingService";
import { confirmPayments } from "./confirmPayments";

export interface OrderClosing {
  /** One that the back office still has to hear of its link. */
  order?: Order;
}

// Given up, the operator goes back on the way of his screen.
const leave = () => ({ notice: false, after: async () => {} });

/** The back office has the sale as an order, which a link will pay: whatever else has paid counts from now on. */
export function orderRoad(app: App): ClosingRoad<OrderClosing> {
  const confirm = confirmPayments<OrderClosing>(app, leave);
  return {
    steps: [
      update(app),
      {
        ...confirm,
        async run(closing) {
          // Whoever looks after the order looks after its link.
          await app.paymentProcessor.forget(
            ({ nsu, type }) => nsu === closing.nsu && type === "PAYMENT_LINK",
          );
          await confirm.run(closing);
        },
      },
    ],
  };
}

function update(app: App): ClosingStep<OrderClosing> {
  return {
    repeatable: true,
    async run({ data: { order } }) {
      if (order) await app.orderService.update(order);
    },
    async failed(session, { _isResumed }, failure) {
      await session.here(app.alertService.restError(failure));
      if (!_isResumed) return leave();
      // The order stands without its link, and can get another.
      return isRefusal(failure) ? "goOn" : "again";
    },
  };
}
