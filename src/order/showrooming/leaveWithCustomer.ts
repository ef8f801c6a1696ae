import type { App } from "../../app";
import type { Visit } from "../../shell/Visit";

/** Nothing is sent to nobody: once the sale has another customer, or none, delivery is chosen anew from the cart. */
export function leaveWithCustomer({ customerService, utilService }: App, visit: Visit): void {
  customerService.registerObserverCallback("showrooming", () => {
    if (!visit.ended) void utilService.navigateWithoutHistory("calderine.cart");
  });
}
