import { isRestricted } from "../../catalog/SaleInfo";
import { isForItsUnits } from "../../discount/given";

import type { CartCtrl } from "../CartCtrl";
import type { CartItem } from "../CartItem";

interface LineOption {
  label: string;
  open(): unknown;
}

/** What else can be done with a product of the sale, in the order in which the operator finds it. */
export function lineOptions(this: CartCtrl, line: CartItem): LineOption[] {
  const { app, business, cart } = this;
  const { price_change_behavior: priceChange, seller_identification_mode } = business;
  // While promotions are sought, nobody can tell whether the sale has one.
  const isDiscounted =
    app.automaticDiscounts.running ||
    app.discountService.ruleDiscounts(line.discounts) ||
    this.showDiscountCoupon();

  const options: LineOption[] = [];
  const add = (label: string, isOffered: unknown, open: () => unknown) => {
    if (isOffered) options.push({ label, open });
  };
  add("Preço", priceChange && priceChange !== "NONE" && !cart.orderRetrieved && !line.groupCode, () =>
    this.changePrice(line),
  );
  add(
    "Remover",
    business.enables_rfid_reading !== true &&
      business.item_exclusion_by_sliding !== false &&
      !line.orderNumber &&
      (!cart.orderRetrieved || cart.orderChecking),
    () => this.removeItem(line),
  );
  add("Descontos", this.givesManualDiscounts() && !isDiscounted, () => this.showDiscounts(line));
  add("Vendedor", seller_identification_mode === "item", () => this.openItemSellerDialog(line));
  return options;
}

/** Asks what to do with something that the sale holds, and does it. Its name and amount stay in sight. */
export async function showOptions(
  this: CartCtrl,
  title: string,
  amount: string,
  options: LineOption[],
): Promise<void> {
  const buttons = options.map(({ label, open }) => ({ text: label, answer: open }));
  const open = await this.app.popups.show<LineOption["open"]>({
    title,
    subtitle: amount,
    buttons: [...buttons, { text: "Fechar", cancel: true }],
  });
  await open?.();
}

/**
 * Whether the sale fixes the product's quantity: an order, a kit, a pair of labels or another store does, and so do an
 * IMEI and an alarm tag, which belong to one unit each. Who allows a product, or a discount on it, allows what he sees.
 */
export function isQuantityFixed(this: CartCtrl, line: CartItem): boolean {
  const { epcTag, groupCode, itemUuid, orderNumber, productType } = line;
  return Boolean(
    itemUuid ||
      epcTag ||
      orderNumber ||
      productType === "PARTNER" ||
      groupCode ||
      isForItsUnits(line) ||
      isRestricted(line, "PERMISSION_RESTRICTION") ||
      this.app.cartService.isRemoteOrder(),
  );
}
