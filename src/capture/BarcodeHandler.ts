/** What an edition makes of a code before a product screen goes on with it. */
export interface BarcodeHandler {
  /** The code to search by. */
  extractProductCode(barcode: string): string;
  /**
   * Asks for whatever else must be read before the product is sold, and gives the code to go on with. Fails with
   * a text for the operator.
   */
  handleBarcode(barcode: string): Promise<string>;
}

/** The standard edition: every code is a product code. */
export class DefaultBarcodeHandler implements BarcodeHandler {
  extractProductCode(barcode: string): string {
    return barcode;
  }

  async handleBarcode(barcode: string): Promise<string> {
    return barcode;
  }
}
