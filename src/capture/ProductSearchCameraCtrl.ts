import type { App } from "../app";
import type { Visit } from "../shell/Visit";
import { ProductReading } from "./ProductReading";

export class ProductSearchCameraCtrl extends ProductReading {
  constructor(app: App, visit: Visit) {
    super(app, visit, true);
  }
}
