import type { App } from "../app";
import { startingQuantity } from "../catalog/SaleInfo";
import { MathUtils } from "../foundation/MathUtils";
import type { TransactionItem } from "./Transaction";

type Line = Pick<TransactionItem, "productCode" | "quantity">;

/**
 * The quantity of a sold line that counts as one unit. For products sold by the package it is a package, which only the
 * product knows. When less than one was sold, it is the whole line.
 */
export async function unitOf(
  { logService, productService }: App,
  { productCode, quantity }: Line,
): Promise<number> {
  if (!(quantity > 1)) return quantity;
  try {
    const product = await productService.fetch(productCode);
    return Math.min(product ? startingQuantity(product) : 1, quantity);
  } catch (failure) {
    logService.error(failure);
    return 1;
  }
}

/**
 * Counts the units that have no tag. A line has one tag, however many units it has. Cut goods, such as cable, are one
 * piece.
 */
export async function untaggedUnits(app: App, lines: Line[]): Promise<number> {
  const count = async (line: Line) => MathUtils.divide(line.quantity, await unitOf(app, line), 3);
  const units = await app.busy.during("Por favor, aguarde...", Promise.all(lines.map(count)));
  return units.reduce((sum, count) => sum + (Number.isInteger(count) ? count - 1 : 0), 0);
}
