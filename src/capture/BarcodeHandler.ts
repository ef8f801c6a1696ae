import { withoutLabel } from "../catalog/PartnerProductCode";

/** The part of an edition that reads codes of products. */
export interface BarcodeHandler {
  /** The product code in this code. */
  extractProductCode(barcode: string): string;
  /**
   * Asks for all further codes that must be read before the product is sold. Returns the code of the product. Fails
   * with a text for the operator.
   */
  handleBarcode(barcode: string): Promise<string>;
}

/** The standard edition: every code is that of a product, or of its label. */
export class DefaultBarcodeHandler implements BarcodeHandler {
  extractProductCode(barcode: string): string {
    return withoutLabel(barcode);
  }

  async handleBarcode(barcode: string): Promise<string> {
    return barcode;
  }
}
