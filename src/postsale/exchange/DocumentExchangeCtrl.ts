import type { App } from "../../app";
import type { Visit } from "../../shell/Visit";
import { DocumentEntry } from "../../widgets/DocumentEntry";
import { hasItems, salesOfCustomer } from "../findSales";
import { customerOf } from "./customerOf";
import { type ExchangeParams, openSales } from "./exchange";

/** Finds what somebody has bought by his CPF. */
export class DocumentExchangeCtrl {
  readonly document: DocumentEntry;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
    private readonly params: ExchangeParams,
  ) {
    const { cartService, customerService } = app;
    const { customer } = cartService.cart;
    const expected = customerService.isIdentified(customer) ? customer : params.customer;
    this.document = new DocumentEntry(app, "CPF", expected?.document);
  }

  async doSearch(): Promise<void> {
    const { alertService, logService } = this.app;
    const { text } = this.document;
    logService.info(`Consultando transações de troca do CPF ${text}`);
    const customer = await customerOf(this.app, this.visit, text);
    const sales = await this.visit.here(salesOfCustomer(this.app, customer.document ?? text));
    if (!sales) {
      await alertService.error("Não foi possível consultar transações do cliente.");
      this.document.text = "";
      return;
    }
    const left = sales.filter(hasItems);
    if (left.length) await openSales(this.app, this.params, left, customer);
    else await alertService.warn("Não há transação disponível para troca.");
  }
}
