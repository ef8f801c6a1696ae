import type { App } from "../app";
import type { BillSearchData, Processor } from "./Bill";
import { openList, routeOf } from "./openBills";

/** Asks which processor's bills are paid, when a customer has bills at both. */
export class BillingPaymentProcessorFilterCtrl {
  constructor(
    readonly app: App,
    _visit: unknown,
    private readonly params: { searchData: BillSearchData },
  ) {}

  conductorRead(): Promise<void> {
    return this.processChoice("CONDUCTOR");
  }
  totvscardRead(): Promise<void> {
    return this.processChoice("TOTVSCARD");
  }

  private async processChoice(processorFilter: Processor): Promise<void> {
    const searchData = { ...this.params.searchData, processorFilter };
    const { cardStatements, contracts } = searchData.data[0] ?? {};
    const isOf = (bill: { processorCode: Processor }) => bill.processorCode === processorFilter;
    const route = routeOf({
      contracts: (contracts ?? []).filter(isOf),
      cardStatements: (cardStatements ?? []).filter(isOf),
    });
    const { typeFilter } = route?.filters ?? {};
    if (typeFilter) await openList(this.app, searchData, typeFilter);
    else await this.app.utilService.navigateForward("calderine.billingpaymenttypefilter", { searchData });
  }
}
