import type { App } from "../../app";
import type { Visit } from "../../shell/Visit";
import { saleOfForm } from "../findSales";
import { type SaleKeyForm, transacationSearch } from "../SaleKeyForm";
import { openForAlarms } from "./openForAlarms";

/** Finds a sale by the data on its receipt. */
export class RFIDTypedTransactionTagDeactivationCtrl {
  readonly form: SaleKeyForm;

  constructor(
    readonly app: App,
    visit: Visit,
  ) {
    this.form = transacationSearch(app, visit, async (search) => {
      const sale = await saleOfForm(app, search);
      if (sale) await openForAlarms(app, sale);
    });
  }
}
