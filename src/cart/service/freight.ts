import { MathUtils } from "../../foundation/MathUtils";
import type { CartService } from "../CartService";

const FREIGHT = "FREIGHT";

/** What a freight quote has to know of the lines that are delivered or picked up elsewhere. */
export function getShowroomingItems(this: CartService) {
  return this.cart.fiscalItems
    .filter((line) => line.showrooming === true)
    .map((line) => ({
      sku: line.productCode,
      quantity: line.quantitySold,
      price: MathUtils.divide(line.processedUnitValue(), line.quantitySold),
      weight: line.weight,
    }));
}

/** Charges this freight, in reais, in place of the one before. */
export function updateFreightValue(this: CartService, value: number): void {
  this.removeFreightValue();
  const sequenceId = String(this.getNextSequenceId());
  this.cart.nonFiscalItems.push({ sequenceId, nonFiscalOperationType: FREIGHT, value });
  this.app.logService.info(`Valor do frete informado: [${value}]`);
  this.updateCartTotalValue();
}

/** The way that was chosen goes with its price. */
export function removeFreightValue(this: CartService): void {
  const { nonFiscalItems, showroomingInfo } = this.cart;
  delete showroomingInfo.freightSelected;
  const index = nonFiscalItems.findIndex((item) => item.nonFiscalOperationType === FREIGHT);
  if (index < 0) return;
  nonFiscalItems.splice(index, 1);
  // Else the next product would get the number of a line that came after the freight.
  this.reindexCartItems();
  this.app.logService.info("Valor do frete removido!");
  this.updateCartTotalValue();
}
