import type { App } from "../../app";
import type { CartCustomer } from "../../customer/CartCustomer";
import type { Digits } from "../../foundation/BaseConfig";
import type { HttpResponse } from "../../foundation/HttpService";
import { amountIn, withAmount } from "../../foundation/values";
import { refusalIn } from "../../payment/Refusal";
import type { SalePayment } from "../../payment/SalePayment";

/** The fields of a call about a voucher. Which ones are sent depends on its kind; some are sent as null. */
export interface VoucherRequest {
  nsu?: Digits;
  voucherNumber?: Digits;
  companyNumber?: Digits | null;
  storeNumber?: Digits;
  terminalNumber?: Digits | null;
  /** The kind of voucher. */
  type: string;
  /** Reais. */
  value?: number | null;
  authorizationCode?: string | null;
  /** Identifies one attempt to pay. The provider finds the attempt by it. */
  contextUid?: string;
  date?: string | null;
}

/** A voucher as the search finds it. */
export interface Voucher {
  number: string;
  /** Reais. */
  value: number;
  /** "AVAILABLE", "USED" or "PROCESSING". */
  status?: string;
  /** The time with its offset from UTC. */
  expirationDate?: string;
  /** Parts of the number with which an exchange voucher pays. */
  cardISO?: string;
  serialNumber?: string;
  mac?: string;
  /** The telephone that was traded in for the voucher. */
  model?: string;
  imei?: string;
  /** Set only by the app: the voucher can't be chosen any more. */
  used?: boolean;
}

interface VoucherSearch {
  type: string;
  voucherNumber: string;
  companyNumber?: Digits;
  terminal?: Digits;
  nsu?: Digits;
  password?: string;
}

/** The request for a payment by voucher. Without a value the back office decides the amount. */
export interface VoucherAuthRequest extends VoucherRequest {
  password?: string | undefined;
  operator?: Seller;
  authorizer?: Seller;
  /** The customer's document. */
  document?: string | null;
  documentType?: string | null;
  mac?: string | undefined;
  undoNsu?: Digits | null;
}

interface Seller {
  code?: string | undefined;
  name?: string | undefined;
}

/** The request for a payment by a voucher of which only parts of the number are known. */
interface SerialNumberAuthRequest {
  type: string;
  cardISO: string | undefined;
  serialNumber: string | undefined;
  /** Reais. */
  value: number;
  nsu: Digits;
  customerDocument: { value: string | undefined; type: string | undefined };
  contextUid: string;
}

export interface VoucherAuthorization {
  voucherNumber?: Digits;
  /** Reais. */
  value?: number;
  paymentMethod?: string | null;
  storeNumber?: Digits;
  authorizationCode?: string;
  expirationDate?: string;
  currentBalance?: number;
  /** The store's receipt. */
  businessReceipt?: string;
  safeNsu?: Digits;
  /** The reason why the voucher does not pay. */
  message?: string;
}

/** The back office needs these fields of `VoucherAuthRequest` even when there is no value for them. */
const NOTHING = {
  companyNumber: null,
  terminalNumber: null,
  value: null,
  password: null,
  operator: null,
  authorizer: null,
  document: null,
  documentType: null,
  mac: null,
};

/** Thrown when the voucher has paid in this sale already, or has no money left. */
export class VoucherAlreadyUsedError extends Error {
  override readonly name = "VoucherAlreadyUsedError";
}

/** Thrown when there is no voucher that could pay. */
export class VoucherNotFoundError extends Error {
  override readonly name = "VoucherNotFoundError";
}

/** The back office's calls about vouchers of all kinds. */
export class VoucherService {
  constructor(private readonly app: App) {}

  /** Finds the customer's vouchers of one kind. */
  async searchByCustomer({ document, documentType }: CartCustomer, type: string): Promise<Voucher[]> {
    const { companyNumber, storeNumber, terminalNumber } = this.app.configService.config;
    const request = {
      customerDocument: { value: document, type: documentType },
      type,
      storeNumber,
      companyNumber,
      terminal: terminalNumber,
      nsu: this.app.configService.nsuControll.currentNSU(),
    };
    return this.find(request, { optional: true });
  }

  /** Finds vouchers by a CPF that the operator has typed. */
  searchByDocument(value: string, type: string): Promise<Voucher[]> {
    const { companyNumber, storeNumber, terminalNumber: terminal } = this.app.configService.config;
    const customerDocument = { value, type: "CPF" };
    return this.find({ companyNumber, storeNumber, terminal, type, customerDocument });
  }

  search({ voucherNumber, type, ...more }: VoucherSearch): Promise<Voucher[]> {
    const { storeNumber } = this.app.configService.config;
    return this.find({ voucherNumber, storeNumber, type, ...more });
  }

  private async find(request: object, options?: { optional: boolean }): Promise<Voucher[]> {
    const { httpService } = this.app;
    const answer = await httpService.post<{ vouchers?: Voucher[] } | null>("/v1/voucher/search", request, {
      needs: [],
      ...options,
    });
    // An overdrawn voucher is a spent one. The list must not leave it out.
    const vouchers = answer?.vouchers?.map((each) => (each?.value < 0 ? { ...each, value: 0 } : each));
    return withAmount(vouchers, "value");
  }

  authorize(request: VoucherAuthRequest): Promise<VoucherAuthorization> {
    return this.ask("authorize", { ...NOTHING, ...request });
  }

  authorizeBySerialNumber(request: SerialNumberAuthRequest): Promise<VoucherAuthorization> {
    const { companyNumber, storeNumber, terminalNumber } = this.app.configService.config;
    return this.ask("authorize/serial-number", { companyNumber, storeNumber, terminalNumber, ...request });
  }

  private async ask(how: string, request: object): Promise<VoucherAuthorization> {
    const { httpService } = this.app;
    const options = { needs: [], returnResponse: true };
    const response = await httpService.post<HttpResponse<VoucherAuthorization>>(
      `/v1/voucher/${how}`,
      request,
      options,
    );
    const { authorizationCode, currentBalance, value, voucherNumber } = response.data;
    if (!authorizationCode && !voucherNumber && !value) throw refusalIn(response);
    return { ...response.data, value: amountIn(value), currentBalance: amountIn(currentBalance) };
  }

  /** Fails when the sale has been paid by that voucher already. */
  checkVoucherUsed(type: string, number: string): void {
    const isUsed = ({ paymentCodeMethod, voucherNumber }: SalePayment) =>
      paymentCodeMethod === type && voucherNumber === number;
    if (this.app.cartService.cart.salePayments.some(isUsed))
      throw new VoucherAlreadyUsedError(`Voucher ${number} já utilizado!`);
  }

  /** Whether this is the complete number of a voucher that was found by its owner. */
  isSameVoucher({ cardISO, serialNumber }: Voucher, number: Digits = ""): boolean {
    const text = `${number}`;
    if (!cardISO || !serialNumber || text.length <= 20) return false;
    return text.startsWith(cardISO) && text.slice(-10, -1) === serialNumber;
  }

  /** Finds the balances of vouchers by their number, or by the customer's document. */
  async balance(voucherNumber: string): Promise<{ value: number }[]> {
    const { configService, httpService } = this.app;
    const { business, companyNumber, storeNumber, terminalNumber } = configService.config;
    const request = {
      nsu: configService.nsuControll.currentNSU(),
      voucherNumber,
      storeNumber,
      type: business.giftcard_service_provider,
      companyNumber,
      terminal: terminalNumber,
    };
    const answer = await httpService.post<{ vouchers?: { value: number }[] }>(
      "/v1/voucher/search-balance",
      request,
      { needs: [], optional: true },
    );
    return withAmount(answer.vouchers, "value");
  }

  /** Puts this value onto a voucher. */
  create(request: VoucherRequest): Promise<void> {
    return this.tell("create", request);
  }

  /** Confirms a payment that was authorised. */
  confirm(request: VoucherRequest): Promise<void> {
    return this.tell("confirm", request);
  }

  /** Undoes a payment that was authorised, or may have been. */
  cancel(request: VoucherRequest): Promise<void> {
    return this.tell("cancel", request);
  }

  private async tell(what: string, request: VoucherRequest): Promise<void> {
    await this.app.httpService.post(`/v1/voucher/${what}`, request, { needs: [] });
  }
}
