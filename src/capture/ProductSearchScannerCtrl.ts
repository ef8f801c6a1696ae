import type { App } from "../app";
import type { Visit } from "../shell/Visit";
import { ProductReading } from "./ProductReading";

export class ProductSearchScannerCtrl extends ProductReading {
  constructor(app: App, visit: Visit) {
    super(app, visit, false);
  }
}
