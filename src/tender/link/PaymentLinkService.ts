import type { App } from "../../app";
import type { CartCustomer } from "../../customer/CartCustomer";
import { lastDigits } from "../../foundation/values";
import type {
  PaymentLinkCheckoutRequest,
  PaymentLinkCheckoutResult,
  PaymentLinkMessageRequest,
  PaymentLinkMessageResult,
  PaymentLinkPlans,
  PaymentLinkStatusResult,
  PaymentLinkTransactionResult,
} from "./PaymentLink";

const ACCEPTED_METHOD_TYPES = [
  "CREDIT_CARD",
  "DEBIT_CARD",
  "PRIVATE_LABEL",
  "VOUCHER",
  "BOLETO",
  "BANK_TRANFER",
  "SAFETYPAY",
  "CASH",
  "CHECKOUT",
  "PIX",
];
const combinations: Record<string, string[]> = {
  MULTI_CREDIT: ["CREDIT_CARD", "CREDIT_CARD"],
  MULTI_DEBIT: ["DEBIT_CARD", "DEBIT_CARD"],
  MULTI_CREDIT_DEBIT: ["CREDIT_CARD", "DEBIT_CARD"],
};
const BRANDS = "AMX AVI BNC CAB CDZ CUP DCI ELO HIP JCB MCI SIC SOR VIS".split(" ");
const UNKNOWN = "Não informado";
const DAY = 24 * 60 * 60 * 1000;

/** States of a payment, or of one of its transactions. */
export const PAID = ["CAPTURED", "AUTHORIZED"];
const REFUSED = ["NOT_AUTHORIZED", "REJECT", "CANCELED"];

/** The back office's calls about links, through which customers pay on their own phones. */
export class PaymentLinkService {
  constructor(private readonly app: App) {}

  /** Makes a link. Also adds missing fields to the request's customer. */
  async checkout(request: PaymentLinkCheckoutRequest): Promise<PaymentLinkCheckoutResult> {
    const { customer } = request;
    customer.customerId ||= "0000";
    if (customer.address) customer.address.country ||= "BR";
    return this.post("checkout", request, ["accessUrl", "orderNumber"]);
  }

  async verifyPaymentLink(orderNumber: string): Promise<PaymentLinkStatusResult> {
    return this.app.httpService.get("/v1/paymentlink/checkout", { orderNumber }, this.optionsFor());
  }

  /** The payments that came through the link with this number. */
  async verifyTransaction(orderNumber: string, provider?: string): Promise<PaymentLinkTransactionResult> {
    const options = this.optionsFor(provider);
    return this.app.httpService.get("/v1/paymentlink/transaction", { orderNumber }, options);
  }

  /** The state of a link. "closed" means that nobody can pay through it any more. For a paid link, returns its payments. */
  async outcome(orderNumber: string): Promise<"open" | "closed" | "refused" | PaymentLinkTransactionResult> {
    const { logService } = this.app;
    logService.info("Consultando status do uso do link de pagamento...");
    const { urlPaymentStatus } = await this.verifyPaymentLink(orderNumber);
    if (urlPaymentStatus === "INACTIVE" || urlPaymentStatus === "EXPIRED") return "closed";
    if (urlPaymentStatus !== "USED") return "open";
    logService.info("Consultando status do pagamento do link...");
    const payment = await this.verifyTransaction(orderNumber);
    if (PAID.includes(payment.transactionStatus)) return payment;
    return REFUSED.includes(payment.transactionStatus) ? "refused" : "open";
  }

  /** Closes the link, and gives back all payments that came through it. */
  async cancelCheckoutPayments({ orderNumber, provider }: { orderNumber: string; provider?: string }) {
    await this.post("undo-checkout", { orderNumber }, [], provider);
  }

  /** Closes the link: nobody can pay through it any more. What was paid through it goes back to the customer. */
  async disablePaymentLink(orderNumber: string): Promise<void> {
    await this.post("disable-checkout", { orderNumber });
  }

  /** Closes the link when nothing depends on that. Never fails. */
  async giveUpLink(orderNumber: string): Promise<void> {
    await this.disablePaymentLink(orderNumber).catch((failure) =>
      this.app.logService.warn("Não foi possível desativar o link de pagamento.", failure),
    );
  }

  /** The text that tells an order's customer about its link. */
  buildMessage(request: PaymentLinkMessageRequest): Promise<PaymentLinkMessageResult> {
    return this.post("build-message", request, ["message"]);
  }

  /** The request for a link. `fields` are those that only some links have. */
  linkRequest(
    totalValue: number,
    { orderNumber, ...fields }: Partial<PaymentLinkCheckoutRequest>,
  ): PaymentLinkCheckoutRequest {
    const { cartService, configService, userService } = this.app;
    const { storeNumber, terminalNumber } = configService.config;
    return {
      // The back office keeps all links under this company number.
      companyNumber: "00001",
      storeNumber,
      operatorName: userService.operatorName() || UNKNOWN,
      operatorCode: userService.operatorCode() || UNKNOWN,
      terminalNumber,
      orderNumber,
      nsu: configService.nsuControll.currentNSU(),
      totalValue,
      customer: this.getCustomer(),
      fiscalItems: cartService.cart.fiscalItems,
      ...fields,
    };
  }

  /**
   * The number of a new link: the day, a sum of the time, store, terminal and the day's sale number. It must be unique,
   * because giving a link up pays back everything that was paid under its number.
   */
  getOrderNumber(): string {
    const { configService, platform } = this.app;
    const { storeNumber, terminalNumber } = configService.config;
    const now = platform.clock.now();
    const daysSince1970 = Date.UTC(now.getFullYear(), now.getMonth(), now.getDate()) / DAY;
    return [
      lastDigits(daysSince1970, 4),
      lastDigits(now.getHours() + now.getMinutes() + now.getSeconds(), 3),
      lastDigits(storeNumber, 4),
      lastDigits(terminalNumber, 4),
      lastDigits(configService.nsuControll.currentNSU(), 4),
    ].join("");
  }

  /** The sale's customer, with the fields that a link needs. */
  getCustomer(): CartCustomer {
    const { customerId, name, document, documentType, email, address } =
      this.app.cartService.cart.customer ?? {};
    if (!address) return { customerId, name, document, documentType, email };
    const { addressName, addressNumber, addressComplement, state, city, zipCode, neighborhood, phone } =
      address;
    const place = {
      addressName,
      addressNumber,
      addressComplement,
      state,
      city,
      zipCode,
      neighborhood,
      phone,
    };
    return { customerId, name, document, documentType, email, address: { ...place, country: "BR" } };
  }

  getPlansQuor(value: number): PaymentLinkPlans {
    const { configService, logService } = this.app;
    const plans: PaymentLinkPlans = {
      acceptedMethod: [],
      acceptedMethodsCombination: [],
      acceptedBrand: BRANDS,
      installments: this.getInstallmentsQuor(value),
    };
    for (const method of configService.config.business.paymentlink_available_payment_methods) {
      const combination = combinations[method];
      if (combination) plans.acceptedMethodsCombination.push(combination);
      else if (ACCEPTED_METHOD_TYPES.includes(method)) plans.acceptedMethod.push(method);
      else logService.warn(`Forma de pagamento ${method} não mapeada, ela não será adicionada ao link.`);
    }
    return plans;
  }

  getInstallmentsQuor(value: number): PaymentLinkPlans["installments"] {
    const numbers = Array.from({ length: 12 }, (_, place) => place + 1);
    return numbers.map((installment) => ({ installment, amount: value / installment, withInterest: false }));
  }

  private post<Answer>(
    what: string,
    body: object,
    needs: (keyof Answer & string)[] = [],
    provider?: string,
  ): Promise<Answer> {
    return this.app.httpService.post(`/v1/paymentlink/${what}`, body, {
      ...this.optionsFor(provider),
      needs,
    });
  }

  /** Only the provider that has made a link knows it. By default that is the store's provider. */
  private optionsFor(provider = this.app.configService.config.business.paymentlink_service_provider) {
    return { provider: provider || undefined, needs: [] };
  }
}
