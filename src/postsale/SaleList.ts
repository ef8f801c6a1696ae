import type { Transaction } from "./Transaction";

/** The sales of a customer, from which the operator chooses. */
export class SaleList {
  shown: Transaction[];
  productCode = "";

  constructor(private readonly sales: Transaction[]) {
    this.shown = sales;
  }

  /**
   * Shows the sales with a product whose code matches this regular expression. While the text is none yet, nothing
   * changes.
   */
  filter(productCode: string): void {
    this.productCode = productCode;
    try {
      const wanted = new RegExp(productCode, "i");
      this.shown = this.sales.filter(({ availableFiscalItems }) =>
        availableFiscalItems?.some(({ productCode }) => wanted.test(`${productCode}`)),
      );
    } catch {
      // The operator is still typing.
    }
  }
}
