import { startingQuantity } from "../../catalog/SaleInfo";
import { MathUtils } from "../../foundation/MathUtils";
import { type CartItem, displayQuantity, type LineSource } from "../CartItem";
import type { SaleCart } from "../SaleCart";

/** A product with its ordered and its scanned quantity, in the form that the operator sees. */
export interface ItemSummary {
  productCode: string;
  productDescription: string;
  scannedQuantity: number;
  orderQuantity: number;
}

/** The lines of the loaded orders whose goods the operator has to scan; none when nothing has to be scanned. */
export function orderedLines({ orderChecking }: Pick<SaleCart, "orderChecking">): LineSource[] {
  return orderChecking?.orders.flatMap(({ fiscalItems }) => fiscalItems) ?? [];
}

/** The ordered lines that the sale takes. It takes no gifts: the operator has read so when the order was loaded. */
export function payableLines(cart: Pick<SaleCart, "orderChecking">): LineSource[] {
  return orderedLines(cart).filter(({ unitValue }) => unitValue);
}

/** The products of which the operator has scanned less than the orders need. */
export function conflitingItems(scanned: CartItem[], ordered: LineSource[]): ItemSummary[] {
  return summarizeItems(scanned, ordered).filter(
    ({ orderQuantity, scannedQuantity }) => scannedQuantity < orderQuantity,
  );
}

/** The products of which the operator has scanned more than the orders need. */
export function surplusItems(scanned: CartItem[], ordered: LineSource[]): ItemSummary[] {
  const toScan = ordered.map((line) => ({ ...line, quantitySold: inWholeScans(line) }));
  return summarizeItems(scanned, toScan).filter(
    ({ orderQuantity, scannedQuantity }) => scannedQuantity > orderQuantity,
  );
}

function summarizeItems(scanned: CartItem[], ordered: LineSource[]): ItemSummary[] {
  const summaries = new Map<string, ItemSummary>();
  const count = (line: LineSource, which: "scannedQuantity" | "orderQuantity") => {
    const { productCode, productDescription } = line;
    const summary = summaries.get(productCode) ?? {
      productCode,
      productDescription,
      scannedQuantity: 0,
      orderQuantity: 0,
    };
    summary[which] = MathUtils.add(summary[which], displayQuantity(line), 3);
    summaries.set(productCode, summary);
  };
  for (const line of scanned) count(line, "scannedQuantity");
  for (const line of ordered) count(line, "orderQuantity");
  return [...summaries.values()];
}

/** Rounds a quantity up to whole scans: for 2.5 metres the operator scans the product three times. */
export function inWholeScans(product: LineSource, quantity = product.quantitySold): number {
  const step = startingQuantity(product);
  return MathUtils.multiply(Math.ceil(MathUtils.divide(quantity, step, 3)), step, 3);
}
