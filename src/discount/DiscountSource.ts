/** Whoever gives discounts for a sale as a whole. */
export interface DiscountSource {
  /** What the operator reads while it is asked. */
  readonly asking: string;
  /** Asks, and gives what puts the answer into the sale. Nothing: there is nothing to ask. */
  findDiscounts(): Promise<() => void> | undefined;
  /** It refused, or did not answer. */
  failed(failure: unknown): void;
}
