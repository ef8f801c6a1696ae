/** A service that gives automatic discounts. */
export interface DiscountSource {
  /** The text on the screen while the service is asked. */
  readonly asking: string;
  /** Asks for discounts, and returns a function that puts them into the sale. Undefined when there is nothing to ask. */
  findDiscounts(): Promise<() => void> | undefined;
  /** Called when the service has refused or did not answer. */
  failed(failure: unknown): void;
}
