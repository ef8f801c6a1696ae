import type { SalePayment } from "../payment/SalePayment";

/**
 * The payments received in a sale, in order. Its watcher hears of each one right after it was appended, and a
 * failure of the watcher reaches whoever appended. Copies of the list are plain lists.
 */
export class SalePayments extends Array<SalePayment> {
  #watcher?: (payment: SalePayment) => void;

  static override get [Symbol.species]() {
    return Array;
  }

  watch(watcher: (payment: SalePayment) => void): void {
    this.#watcher = watcher;
  }

  /** Appends a payment of which the watcher knows already. */
  add(payment: SalePayment): void {
    super.push(payment);
  }

  override push(...payments: SalePayment[]): number {
    for (const payment of payments) {
      super.push(payment);
      this.#watcher?.(payment);
    }
    return this.length;
  }
}
