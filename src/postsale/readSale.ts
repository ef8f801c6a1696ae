import { MathUtils } from "../foundation/MathUtils";
import { amountIn } from "../foundation/values";
import type { Transaction, TransactionItem, TransactionPayment } from "./Transaction";

/**
 * Makes numbers of all amounts in a finished sale: some come as texts, and money is given back by them. Fails when an
 * amount can't be read.
 */
export function readSale(sale: Transaction): Transaction {
  const { availableFiscalItems, payments, returnedFiscalItems } = sale;
  const lines = availableFiscalItems?.filter(Boolean).map(readLine);
  const returned = returnedFiscalItems?.filter(Boolean).map(readLine);
  const cost = [...(lines ?? []), ...(returned ?? [])].reduce((sum, line) => sum + priceOf(line), 0);
  return {
    ...sale,
    totalValue: amountOf(sale.totalValue) ?? MathUtils.round(cost),
    ...(lines && { availableFiscalItems: lines }),
    ...(returned && { returnedFiscalItems: returned }),
    ...(payments && { payments: payments.map(readPayment) }),
  };
}

/** The price of a line after its own discount. Some back offices give it beside the full price. */
export function priceOf({ totalExhib, totalValue }: TransactionItem): number {
  return Math.min(totalValue, totalExhib ?? totalValue);
}

/** Reads the sale in the answer to a search. */
export function readFound(found: { transaction?: Transaction | null } | null): { transaction?: Transaction } {
  return found?.transaction ? { transaction: readSale(found.transaction) } : {};
}

function readLine(line: TransactionItem): TransactionItem {
  const unitValue = amountOf(line.unitValue) ?? 0;
  const quantity = amountOf(line.quantity) ?? 1;
  const totalValue = amountOf(line.totalValue) ?? MathUtils.multiply(unitValue, quantity);
  const totalExhib = amountOf(line.totalExhib);
  return { ...line, unitValue, quantity, totalValue, ...(totalExhib !== undefined && { totalExhib }) };
}

function readPayment(payment: TransactionPayment): TransactionPayment {
  const value = amountOf(payment.value);
  return value === undefined ? payment : { ...payment, value };
}

/** The amount; nothing where the back office sends none. */
function amountOf(value: unknown): number | undefined {
  if (value === undefined || value === null || value === "") return undefined;
  const amount = amountIn(value);
  if (amount === undefined) throw new Error("A venda contém um valor inválido e não pode ser consultada.");
  return amount;
}
