import type { SalePayment } from "../payment/SalePayment";

/**
 * The payments received in a sale, in order. Its watcher is called after each payment that `push` appends. If the
 * watcher throws, `push` throws, too. Copies of the list are plain arrays.
 */
export class SalePayments extends Array<SalePayment> {
  #watcher?: (payment: SalePayment) => void;

  static override get [Symbol.species]() {
    return Array;
  }

  watch(watcher: (payment: SalePayment) => void): void {
    this.#watcher = watcher;
  }

  /** Appends a payment without calling the watcher, which knows it already. */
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
