import { MathUtils } from "../../foundation/MathUtils";
import { isSoldInStore } from "../../order/validateOrder";
import type { CartCtrl } from "../CartCtrl";
import { type CartItem, displayQuantity, type LineSource } from "../CartItem";
import type { Refusal } from "../service/addItem";
import { orderedLines } from "../service/orderedLines";
import { extractConvertItems, inWholeScans } from "./scannedForOrder";

/** A product with its ordered and its scanned quantity, in the form that the operator sees. */
export interface ItemSummary {
  productCode: string;
  productDescription: string;
  scannedQuantity: number;
  orderQuantity: number;
}

/**
 * Compares the scanned goods with the loaded orders. If nothing is missing, the orders' lines replace the scanned ones
 * for the payment, until `undoOrderCartItems` brings these back. Returns false when something is missing or a line is
 * refused; the operator is told.
 */
export async function orderChecking(this: CartCtrl): Promise<boolean> {
  const { app, cart } = this;
  const { alertService, cartService, logService } = app;
  const { fiscalItems: scanned, orderChecking: check } = cart;
  const ordered = orderedLines(cart);
  if (!check || !scanned.length || !ordered.some(isSoldInStore)) return true;

  const conflicts = conflitingItems(scanned, ordered);
  if (conflicts.length) {
    logService.info(`Total de ítens conflitantes: ${conflicts.length}.`);
    await showConflicts(this, conflicts);
    return false;
  }
  logService.info("Atualizando carrinho com os pedidos originais e ítens de auto-serviço.");
  const lines = extractConvertItems(scanned, ordered);
  check.cartItems = scanned;
  cart.fiscalItems = [];
  const onRefused = ({ message }: Refusal) => void alertService.error(message);
  const destination = cart.destinationStoreNumber;
  const isWhole = lines.every((line) => cartService.addItem(line, undefined, onRefused, destination));
  cartService.reindexCartItems();
  if (!isWhole) cartService.undoOrderCartItems();
  return isWhole;
}

async function showConflicts({ app, visit }: CartCtrl, items: ItemSummary[]): Promise<void> {
  const window = app.popups.slideUp("views/order/orderchecking", { items, close: () => window.close() });
  visit.onEnd(() => window.close());
  await visit.here(window);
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
