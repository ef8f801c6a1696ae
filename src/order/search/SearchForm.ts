import type { App } from "../../app";
import type { Digits } from "../../foundation/BaseConfig";
import { DocumentEntry } from "../../foundation/entries/DocumentEntry";
import { localTime } from "../../foundation/json";
import type { OrderList } from "../Order";

/** The search form for orders: a number of the order, or its customer and day. */
export class SearchForm {
  orderNumber = "";
  externalOrderNumber = "";
  externalParentOrderNumber = "";
  storeNumber = "";
  customerName = "";
  /** For example "2027-03-10". */
  orderDate = "";
  readonly document: DocumentEntry;

  constructor(private readonly app: App) {
    this.document = new DocumentEntry(app);
  }

  get today(): string {
    return localTime(this.app.platform.clock.now()).slice(0, 10);
  }

  /** The order number, if it has only digits. There is no order 0. */
  private get number(): string {
    return /^\d*[1-9]\d*$/.test(this.orderNumber) ? this.orderNumber : "";
  }
  private get hasNumber(): boolean {
    return Boolean(this.number || this.externalOrderNumber || this.externalParentOrderNumber);
  }
  private get hasDocument(): boolean {
    return this.document.state !== "partial";
  }
  /** The customer's name, from four letters on: shorter ones find too many orders. */
  private get name(): string {
    return this.customerName.length >= 4 ? this.customerName : "";
  }

  /** The day, unless it is in the future. */
  private get day(): string {
    return this.orderDate <= this.today ? this.orderDate : "";
  }

  /** The operator can fill in either the numbers or the data of customer and day. */
  get areNumbersLocked(): boolean {
    return this.hasDocument || Boolean(this.name || this.day);
  }
  get isCustomerLocked(): boolean {
    return Boolean(this.number || this.storeNumber);
  }

  get isSearchDisabled(): boolean {
    if (this.areNumbersLocked) return false;
    const isStore =
      !this.storeNumber ||
      (/^\+?\d+$/.test(this.storeNumber) && this.storeNumber.length === 4 && Number(this.storeNumber) > 0);
    return !this.hasNumber || !isStore;
  }

  async search(): Promise<OrderList> {
    const { configService, orderService } = this.app;
    const store: Digits = this.storeNumber || configService.config.storeNumber;
    if (this.number) return { orders: [await orderService.get(store, this.number)] };
    if (this.externalParentOrderNumber)
      return orderService.listExternalParent(store, this.externalParentOrderNumber);
    if (this.externalOrderNumber) return orderService.listExternal(store, this.externalOrderNumber);
    return orderService.list({
      documentType: this.document.type,
      document: this.hasDocument ? this.document.text : undefined,
      customerName: this.name || undefined,
      orderDate: this.day ? localTime(new Date(`${this.day}T00:00`)) : undefined,
    });
  }
}
