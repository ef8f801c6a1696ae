import type { App } from "../../app";
import { isRefusal } from "../../foundation/failures";
import type { Order } from "../../order/Order";
import type { ClosingRoad, ClosingStep } from "../ClosingService";
import { confirmPayments } from "./confirmPayments";

interface OrderClosing {
  orderNumber: string | undefined;
  /** The order that still has to be told of its link. The customer gets the link after that. */
  order?: Order;
}

// When he gives up, the operator returns by the way back of his screen.
const leave = () => ({ notice: true, after: async () => {} });

/**
 * The steps for a sale that the back office keeps as an order, to be paid by a link. Payments that were already made
 * count from now on.
 */
export function orderRoad(app: App): ClosingRoad<OrderClosing> {
  const confirm = confirmPayments<OrderClosing>(app, leave);
  return {
    steps: {
      update: update(app),
      confirmPayments: {
        ...confirm,
        async run(closing) {
          // The order now answers for its link, so the payment queue forgets it.
          await app.paymentProcessor.forget(
            ({ nsu, type }) => nsu === closing.nsu && type === "PAYMENT_LINK",
          );
          await confirm.run(closing);
          // After a new sign-in the cart no longer knows the order's reserved stock.
          if (closing._isResumed) {
            await app.heldStock.forget(closing.data.order?.fiscalItems ?? []);
            return tell(app, closing.data);
          }
          await app.heldStock.forget(app.cartService.cart.fiscalItems);
        },
      },
    },
  };
}

/** Tells an operator whose sale was interrupted that it exists as an order, so that he doesn't sell it again. */
function tell({ alertService }: App, { order, orderNumber }: OrderClosing): void {
  // The customer gets the link after the last step, so the app may have ended before that or after it.
  const advice = order ? " Confira se o cliente recebeu o link." : "";
  alertService.info(
    `A venda interrompida virou o Pedido '${orderNumber}', que aguarda o pagamento por link.${advice}`,
  );
}

function update(app: App): ClosingStep<OrderClosing> {
  return {
    repeatable: true,
    async run({ data: { order } }) {
      if (order) await app.orderService.update(order);
    },
    async failed(session, closing, failure) {
      // The order already has its link: only the device could not store that.
      if (!closing.data.order) return "goOn";
      await session.here(app.alertService.restError(failure, "Não foi possível incluir o link no pedido."));
      if (!closing._isResumed) return leave();
      // The order exists without its link, and can get another one.
      if (closing._isLastTry || isRefusal(failure)) return "goOn";
      closing._isLastTry = true;
      return "again";
    },
  };
}
