import type { App } from "../../app";
import { amountIn } from "../../foundation/values";
import { marked } from "../../shell/text";
import type { Visit } from "../../shell/Visit";
import type { CartCustomer } from "../CartCustomer";
import type { CustomerCtrl } from "../CustomerCtrl";
import type { SearchType } from "../CustomerService";
import { asksForFaces, faceNotice } from "../faceNotice";
import { type Identification, isHis } from "../Identification";
import { CustomerForm } from "./CustomerForm";

const WAIT = "Buscando informações de cliente...";

/** Fills the form with the customer's known data, once his document is typed. */
export class SearchAndComplete {
  /** An employee's discount in percent, with his document. */
  private discount: { document: string; value: number } | undefined;

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    private readonly identification: Identification,
    private readonly ctrl: CustomerCtrl,
  ) {}

  async searchAndComplete(): Promise<void> {
    const { type: documentType, text: document } = this.ctrl.form.document;
    await this.visit.here(this.identification.checkLoyalt({ documentType, document }));
    if (!this.ctrl.registers) return;
    if (documentType === "CPF" && this.business.discount_employee_search_enabled === true)
      await this.searchDiscount(document);
    const customer = await this.find(documentType);
    if (customer) await this.tellOf(customer);
    else if (this.business.customer_search_provider === "TAVO") {
      const { logService } = this.app;
      logService.info("Cliente não encontrado na ObterCliente! Iniciando uma nova busca na API REST...");
      logService.info("Parâmetro de busca por API REST ativo, iniciando busca...");
      await this.find("CPF_REST");
    }
  }

  employeeDiscountOf({ document }: CartCustomer): number | undefined {
    return this.discount?.document === document ? this.discount?.value : undefined;
  }

  private async searchDiscount(document: string): Promise<void> {
    const { alertService, customerService } = this.app;
    const search = customerService.searchDiscount(document);
    const answer = await this.during("Buscando desconto de colaborador...", search);
    const [first] = answer?.discounts ?? [];
    const value = amountIn(first?.value);
    if (!value) return;
    if (first?.source === "EMPLOYEE") this.discount = { document, value };
    // The search goes on below this popup.
    alertService.show(`Desconto colaborador ${value}%: solicite documento`, "", "Ok");
  }

  /** Finds the customer. When he is found, his data replaces everything in the form. */
  private async find(type: SearchType): Promise<CartCustomer | undefined> {
    const { app, ctrl, visit } = this;
    const { type: documentType, text: document } = ctrl.form.document;
    app.logService.info("Iniciando busca de dados do cliente...");
    const found = app.customerService.searchByType(document, type).then(([first]) => {
      if (!first || !isHis(first, document))
        throw new Error("Cliente não encontrado, continue o cadastro do novo cliente.");
      return { ...first, documentType, document };
    });
    const customer = await this.during(WAIT, found);
    if (customer) ctrl.form = new CustomerForm(app, visit, customer);
    return customer;
  }

  /**
   * Waits for a search. When it fails, tells the operator why, keeps only the document in the form, and returns
   * nothing.
   */
  private async during<T>(text: string, search: Promise<T>): Promise<T | undefined> {
    const { alertService, busy } = this.app;
    try {
      return await this.visit.here(busy.during(text, search));
    } catch (failure) {
      this.ctrl.keepOnly(this.ctrl.form.document);
      await this.visit.here(alertService.restError(failure, "Erro consultando clientes no servidor!"));
    }
  }

  private async tellOf(customer: CartCustomer): Promise<void> {
    const { alertService } = this.app;
    const notice = asksForFaces(this.app) && faceNotice(this.app, customer);
    const isOffline = customer.faceBiometryStatus === "OFFLINE";
    if (notice) await this.visit.here(isOffline ? alertService.info(notice) : alertService.warn(notice));
    for (const warning of customer.customerWarnings ?? [])
      await this.visit.here(alertService.warn(marked(warning)));
  }

  private get business() {
    return this.app.configService.config.business;
  }
}
