import type { TransactionItem } from "../Transaction";

/** What the operator reads of alarms that would ring at the door, in the form of `marked`. */
export function liveAlarms(count: number): string {
  return `Alarmes ainda ligados: <b>${count}</b>.<br>Desligue-os em "Desativação Avulsa - RFID".`;
}

/** A line knows one tag, however many units it has: how many others there are. */
export function untaggedUnits(items: TransactionItem[]): number {
  return items.reduce((sum, { quantity }) => sum + (Number.isInteger(quantity) ? quantity - 1 : 0), 0);
}
