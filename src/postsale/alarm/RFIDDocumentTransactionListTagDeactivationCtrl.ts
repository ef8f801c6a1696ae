import type { App } from "../../app";
import type { CartCustomer } from "../../customer/CartCustomer";
import { dateIn } from "../../foundation/days";
import type { Visit } from "../../shell/Visit";
import { SaleList } from "../SaleList";
import type { Transaction } from "../Transaction";
import { openForAlarms } from "./openForAlarms";

interface Params {
  transactions: Transaction[];
  searchCustomer: CartCustomer;
}

/** Lists the sales to a customer: the newest day first, and the sales of a day in their order. */
export class RFIDDocumentTransactionListTagDeactivationCtrl {
  readonly customer: CartCustomer;
  readonly sales: SaleList;

  constructor(
    readonly app: App,
    _visit: Visit,
    { searchCustomer, transactions }: Params,
  ) {
    this.customer = searchCustomer;
    const day = ({ key }: Transaction) => dateIn(key.date).setHours(0, 0, 0, 0);
    const inOrder = (a: Transaction, b: Transaction) =>
      day(b) - day(a) || Number(a.key.nsu) - Number(b.key.nsu);
    this.sales = new SaleList([...transactions].sort(inOrder));
  }

  async choose(sale: Transaction): Promise<void> {
    await openForAlarms(this.app, sale);
  }
}
