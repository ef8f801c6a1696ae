import type { CartCtrl } from "../CartCtrl";
import { type CartItem, HIGHEST_QUANTITY } from "../CartItem";
import { QUANTITY_OUT_OF_BOUNDS } from "../service/addItem";
import { searchOptions } from "./delivery";

const LOWEST = 1;
/** Milliseconds. */
const PAUSE = 800;

export interface TypedQuantity {
  line: CartItem;
  /** The quantity when the operator went into the field. */
  before: number;
}

export function incrementInCart(this: CartCtrl, line: CartItem): void {
  const { automaticDiscounts, cartService } = this.app;
  void automaticDiscounts.change(() => cartService.incrementInCart(line));
  // What can't get to the customer any more is one too many.
  if (line.showrooming) void searchOptions(this, () => this.decrementInCart(line));
}

export function decrementInCart(this: CartCtrl, line: CartItem): void {
  const { automaticDiscounts, cartService } = this.app;
  void automaticDiscounts.change(() => cartService.decrementInCart(line));
}

/** The operator went into the line's quantity field. */
export function markAsProcessingTotalValue(this: CartCtrl, line: CartItem): void {
  this.stopQuantityTimer();
  this.processingTotalValue.push({ line, before: line.quantitySold });
}

/** Every digit shows in the totals at once; whether the number is allowed is looked at after the field. */
export function typeQuantity(this: CartCtrl, line: CartItem, text: string): void {
  line.displayQuantity = Number(text.replace(/\D/g, ""));
  this.app.cartService.updateInCart(line);
}

/** The field was left. Unless another one follows soon, the discounts are sought for the new quantities. */
export function updateQuantityInCart(this: CartCtrl): void {
  this.stopQuantityTimer();
  this.stopQuantityTimer = this.visit.after(PAUSE, () => void applyTypedQuantities(this));
}

/** Checks what was typed. To be called when the screen is left as well: no line keeps an impossible quantity. */
export async function applyTypedQuantities(ctrl: CartCtrl): Promise<void> {
  const typed = [...ctrl.processingTotalValue];
  if (!typed.length) return;
  const { automaticDiscounts, cartService, events } = ctrl.app;
  const discounts = automaticDiscounts.change(() => {
    for (const { line, before } of typed) if (line.quantitySold !== before) checkQuantity(ctrl, line);
    cartService.updateCartTotalValue();
  });
  events.emit("cart-item-quantity");
  await discounts;
  ctrl.processingTotalValue = ctrl.processingTotalValue.filter((each) => !typed.includes(each));
}

function checkQuantity({ app, items }: CartCtrl, line: CartItem): void {
  const isAllowed = line.displayQuantity >= LOWEST && line.displayQuantity <= HIGHEST_QUANTITY;
  if (isAllowed || !items.includes(line)) return;
  app.alertService.info(QUANTITY_OUT_OF_BOUNDS);
  line.displayQuantity = LOWEST;
  line.processTotalValue();
}
