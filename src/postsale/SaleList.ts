import { hasItems } from "./findSales";
import type { Transaction } from "./Transaction";

/** The sales of a customer, to choose from. */
export class SaleList {
  shown: Transaction[];
  productCode = "";

  constructor(private readonly sales: Transaction[]) {
    this.shown = sales;
  }

  /** Those in which a product has such a code. The text is a regular expression; until it is one, nothing changes. */
  filter(productCode: string): void {
    this.productCode = productCode;
    try {
      const wanted = new RegExp(productCode, "i");
      this.shown = this.sales.filter(
        (sale) =>
          hasItems(sale) && sale.availableFiscalItems?.some((item) => wanted.test(`${item.productCode}`)),
      );
    } catch {
      // The operator is still typing.
    }
  }
}
