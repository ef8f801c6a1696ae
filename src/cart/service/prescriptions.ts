import { cloneDeep } from "../../foundation/values";
import type { CartItem } from "../CartItem";
import type { CartService } from "../CartService";
import type { Prescription, PrescriptionItem } from "../SaleCart";

export function existPrescriptionControlled(this: CartService): boolean {
  return Boolean(this.cart.prescriptions?.length);
}

/** The number of units in the cart that need a prescription. */
export function countProductsControlled(this: CartService): number {
  const controlled = this.cart.fiscalItems.filter((line) => line.productType === "PRESCRIPTION_CONTROLLED");
  return controlled.reduce((units, line) => units + line.quantitySold, 0);
}

/** The number of units that the sale's prescriptions allow. */
export function countProductsInPrescriptionControlled(this: CartService): number {
  return prescribed(this).reduce((units, item) => units + item.quantity, 0);
}

/** Calculates `comparePrescription` for all lines of the cart, and returns them. */
export function getCompareListProductPrescription(this: CartService): CartItem[] {
  for (const line of this.cart.fiscalItems) this.setCompareProductInPrescriptions(line);
  return this.cart.fiscalItems;
}

export function setCompareProductInPrescriptions(this: CartService, line: CartItem): void {
  const items = prescribed(this).filter((item) => item.automationCode === line.automationCode);
  line.comparePrescription = items.reduce((units, item) => units + item.quantity, 0) - line.quantitySold;
}

/** Calculates how many units of each prescribed product the cart lacks, and returns the prescriptions. */
export function getCompareListPrescriptionProduct(this: CartService): Prescription[] | undefined {
  const lines = cloneDeep(this.cart.fiscalItems);
  for (const item of prescribed(this)) this.setComparePrescriptionInProducts(item, lines);
  return this.cart.prescriptions;
}

/** Compares a prescribed product with these lines, and takes its units off them. Pass a copy of the cart's lines. */
export function setComparePrescriptionInProducts(
  this: CartService,
  item: PrescriptionItem,
  lines: Pick<CartItem, "automationCode" | "quantitySold">[],
): void {
  item.compareProduct = -item.quantity;
  for (const line of lines) {
    if (line.automationCode !== item.automationCode) continue;
    const taken = Math.min(line.quantitySold, -item.compareProduct);
    item.compareProduct += taken;
    line.quantitySold -= taken;
  }
}

function prescribed({ cart }: CartService): PrescriptionItem[] {
  return (cart.prescriptions ?? []).flatMap((prescription) => prescription.items);
}
