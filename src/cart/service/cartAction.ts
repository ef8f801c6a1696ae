import type { CartService } from "../CartService";

/** The possible actions of the cart's main button. */
type CartAction =
  | "SALE_PAYMENT"
  | "ORDER_PAYMENT"
  /** Ends the picking of an order, which then has to be paid. */
  | "ORDER_FULFILMENT"
  /** Ends the packing of an order, which is then delivered. */
  | "ORDER_PACKING"
  | "ORDER_PACKING_V2"
  /** Makes an order for the store that hands the products over. */
  | "ORDER_REMOTE_CREATION"
  /** Opens the choice of how the products get to the customer. */
  | "SHOWROOMING_CREATION";

const orderActions: Record<string, Record<string, CartAction>> = {
  V1: {
    ON_HOLD: "ORDER_FULFILMENT",
    READY_TO_PACK: "ORDER_PACKING",
    default: "ORDER_PAYMENT",
  },
  V2: { READY_TO_PACK: "ORDER_PACKING_V2" },
};

/** Undefined for a sale of services, and for an order whose status has no action in the settings. */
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

/** Whether the main button only ends the picking or packing of an order. Nothing is paid here then. */
export function isOnlyPacked(this: CartService): boolean {
  return ["ORDER_FULFILMENT", "ORDER_PACKING", "ORDER_PACKING_V2"].includes(
    this.getCurrentCartAction() ?? "",
  );
}
