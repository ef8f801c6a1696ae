import type { App } from "../app";
import type { CartCustomer } from "../customer/CartCustomer";
import type { PrintData } from "../fiscal/receipts";
import { withAmount } from "../foundation/values";
import type { Bill, BillGroup, BillSearchResult } from "./Bill";
import type { BillingIntegrationRequest, BillTransaction } from "./integrationRequest";

/** The criteria of a search for bills. `search` adds the fields that are the same in every search. */
export interface BillSearchRequest {
  customerIdentificationType: "CPF" | "CHIP_CARTAO" | "TARJA_MAGNETICA_CARTAO" | "CODIGO_BARRAS";
  /** "ACORDO" is for renegotiated debts, and only it has `channel`, `installmentValue` and `installmentDate`. */
  operationCode: "VENDA_VAREJO" | "ACORDO";
  customerDocument?: string;
  cardNumber?: string;
  contractCode?: string | undefined;
  channel?: string;
  installmentValue?: number;
  installmentDate?: Date;
}

export interface BillingAnswer {
  printData?: PrintData[];
  /** Whether the back office mails the receipts by itself. */
  isAutoEmailEnable?: boolean;
}

/** Finds and settles at the back office the bills that customers pay at the till. */
export class BillingPaymentService {
  constructor(private readonly app: App) {}

  async search(request: BillSearchRequest): Promise<BillSearchResult> {
    const { configService, httpService, userService } = this.app;
    const { companyNumber, storeNumber, terminalNumber } = configService.config;
    const nsu = configService.nsuControll.currentNSU();
    const operatorCode = userService.operatorCode();
    const body = { companyNumber, storeNumber, terminalNumber, nsu, operatorCode, ...request };
    const answer = await httpService.post<BillSearchResult | null>("/v1/billing-payment/search", body, {
      needs: [],
    });
    // Fields that the back office doesn't have may be null.
    const { cardStatements, contracts, customer } = answer || {};
    // The CPF may come as a number, which lacks the first zeros.
    if (customer?.document) customer.document = `${customer.document}`.padStart(11, "0");
    return {
      ...(customer && { customer }),
      contracts: withAmount(contracts, "installmentValue"),
      cardStatements: withAmount(cardStatements, "totalValue"),
    };
  }

  /** Registers a payment. It counts once it is confirmed. */
  async integrate(request: BillingIntegrationRequest): Promise<BillingAnswer> {
    const { httpService } = this.app;
    const answer = await httpService.post<BillingAnswer | null>("/v1/billing-payment/integrate", request, {
      needs: [],
    });
    return answer || {};
  }

  async confirmTransaction(transaction: BillTransaction): Promise<void> {
    await this.app.httpService.post("/v1/billing-payment/confirm", transaction, { needs: [] });
  }

  /** Finds a customer. Returns undefined when the store doesn't know him. */
  async getCustomer(cpf: string | undefined): Promise<CartCustomer | undefined> {
    if (!cpf) throw new Error("Documento não informado.");
    const [found] = await this.app.customerService.searchByType(cpf, "CPF");
    if (!found) return undefined;
    const { cardNumber, document, documentType, email, name, address } = found;
    return { cardNumber, document, documentType, email, name, address };
  }

  /** The card statements of this processor, which has to be told of their payment by a card transaction. */
  filterConductorCardStatements(groups: BillGroup[]): Bill[] {
    return groups
      .flatMap(({ items }) => items)
      .filter(({ processorCode, type }) => type === "CARD_STATEMENT" && processorCode === "CONDUCTOR");
  }
}
