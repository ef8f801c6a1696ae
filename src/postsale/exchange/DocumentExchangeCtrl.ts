import type { App } from "../../app";
import { DocumentEntry } from "../../foundation/entries/DocumentEntry";
import type { Visit } from "../../shell/Visit";
import { hasItems, salesOfCustomer } from "../findSales";
import { customerOf } from "./customerOf";
import { type ExchangeParams, openSales } from "./exchange";

/** Finds a customer's purchases by his CPF, or by the CNPJ of a company that the sale has already. */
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
    this.document = new DocumentEntry(app, expected?.documentType, expected?.document);
  }

  reset(): void {
    this.document.type = "CPF";
  }

  async doSearch(): Promise<void> {
    const { alertService, logService } = this.app;
    const { text, type } = this.document;
    logService.info(`Consultando transações de troca do ${type} ${text}`);
    const customer = await customerOf(this.app, this.visit, this.document);
    const sales = await this.visit.here(salesOfCustomer(this.app, customer.document ?? text));
    if (!sales) {
      await alertService.error("Não foi possível consultar transações do cliente.");
      this.reset();
      return;
    }
    const left = sales.filter(hasItems);
    if (left.length) await openSales(this.app, this.params, left, customer);
    else await alertService.warn("Não há transação disponível para troca.");
  }
}
