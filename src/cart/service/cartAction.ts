import type { CartService } from "../CartService";

/** What the cart's main button does. */
type CartAction =
  | "SALE_PAYMENT"
  | "ORDER_PAYMENT"
  /** Ends the separation of an order, which goes on to its payment. */
  | "ORDER_FULFILMENT"
  /** Ends the packing of an order, which is then delivered. */
  | "ORDER_PACKING"
  | "ORDER_PACKING_V2"
  /** An order on hold for the store that hands the products over. */
  | "ORDER_REMOTE_CREATION"
  /** The choice of how the products get to the customer. */
  | "SHOWROOMING_CREATION";

const orderActions: Record<string, Record<string, CartAction>> = {
  V1: {
    ON_HOLD: "ORDER_FULFILMENT",
    READY_TO_PACK: "ORDER_PACKING",
    default: "ORDER_PAYMENT",
  },
  V2: { READY_TO_PACK: "ORDER_PACKING_V2" },
};

/** Nothing for a sale of services alone, and for an order's status that the setting gives no action. */
export function getCurrentCartAction(this: CartService): CartAction | undefined {
  const { cart } = this;
  if (this.getCurrentOperation() === "SERVICE") return undefined;
  if (cart.orderRetrieved) {
    const status = cart.orderStatus ?? "";
    const versions = this.app.configService.config.business.fiscal_cart_order_operations;
    const actions = orderActions[(versions?.[status] ?? "V1").toUpperCase()];
    return actions?.[status] ?? actions?.default;
  }
  if (this.isRemoteOrder()) return "ORDER_REMOTE_CREATION";
  return this.hasShowrooming() ? "SHOWROOMING_CREATION" : "SALE_PAYMENT";
}
