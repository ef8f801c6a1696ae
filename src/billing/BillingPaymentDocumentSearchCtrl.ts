import type { App } from "../app";
import type { CartCustomer } from "../customer/CartCustomer";
import { DocumentEntry } from "../foundation/entries/DocumentEntry";
import type { Visit } from "../shell/Visit";
import type { BillSearchResult } from "./Bill";
import { customerInSale, openBills } from "./openBills";

/** Finds bills by the customer's CPF. */
export class BillingPaymentDocumentSearchCtrl {
  readonly document: DocumentEntry;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
  ) {
    const { document = "", documentType } = app.cartService.cart.customer ?? {};
    this.document = new DocumentEntry(app, "CPF", documentType === "CPF" ? document : "");
  }

  async doSearch(): Promise<void> {
    const { app, visit } = this;
    const { alertService, billingPaymentService, busy } = app;
    const { text: customerDocument } = this.document;
    const search = billingPaymentService.search({
      customerDocument,
      customerIdentificationType: "CPF",
      operationCode: "VENDA_VAREJO",
    });
    let answer: BillSearchResult;
    try {
      answer = await visit.here(busy.during("Consultando. Por favor aguarde...", search));
    } catch (failure) {
      await alertService.restError(failure, "Não foi possível consultar as cobranças.");
      return;
    }
    const payer = await visit.here(busy.during("Por favor, aguarde...", this.identify(customerDocument)));
    const { name = payer.name } = answer.customer ?? {};
    const customerIdentification = name ? { ...payer, name } : payer;
    await openBills(app, visit, { data: [answer], customerIdentification, readInputType: "TYPED" });
  }

  /** Finds the customer who pays. He can pay even if the store doesn't know him. */
  private async identify(document: string): Promise<CartCustomer> {
    const inSale = customerInSale(this.app, document);
    if (inSale?.cardNumber) return inSale;
    const known = await this.app.billingPaymentService.getCustomer(document).catch(() => undefined);
    return known ?? inSale ?? { document };
  }
}
