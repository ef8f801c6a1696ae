import type { App } from "../../app";
import type { ClosingRoad } from "../ClosingService";
import { confirmPayments } from "./confirmPayments";

/** The back office has the sale as an order, which a link will pay: whatever else has paid counts from now on. */
export function orderRoad(app: App): ClosingRoad<never> {
  // Given up, the operator goes back on the way of his screen.
  const confirm = confirmPayments(app, () => ({ notice: false, after: async () => {} }));
  return {
    steps: [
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
