import type { App } from "../../app";
import type { Visit } from "../../shell/Visit";
import { saleOfForm } from "../findSales";
import { type SaleKeyForm, transacationSearch, transactionSearchV3 } from "../SaleKeyForm";
import type { Transaction } from "../Transaction";
import { type ExchangeParams, itemsOf, openItems } from "./exchange";

/** Finds a sale by the data on its receipt. */
export class TypedExchangeCtrl {
  readonly form: SaleKeyForm;

  constructor(
    readonly app: App,
    visit: Visit,
    private readonly params: ExchangeParams,
  ) {
    const isV3 = app.screens.current?.state.name === "calderine.typedexchangev3";
    const makeForm = isV3 ? transactionSearchV3 : transacationSearch;
    this.form = makeForm(app, visit, async (search) => {
      const sale = await saleOfForm(app, search);
      if (!sale) return;
      if (isV3) await this.openV3(sale);
      else await openItems(app, params, { items: itemsOf(sale) });
    });
  }

  private async openV3(sale: Transaction): Promise<void> {
    const { customer, exchangeData } = this.params;
    await this.app.utilService.navigateForward("calderine.exchangetransactionproductlistv3", {
      customer,
      exchangeData: { ...exchangeData, items: itemsOf(sale) },
      storeNumber: sale.key.storeNumber,
    });
  }
}
