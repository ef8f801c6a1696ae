import type { App } from "../../app";
import type { CartCustomer } from "../../customer/CartCustomer";
import type { Digits } from "../../foundation/BaseConfig";
import { withAmount } from "../../foundation/values";

/** What a call about a voucher may carry; which of it depends on the kind. */
export interface VoucherRequest {
  nsu?: Digits;
  voucherNumber?: string;
  companyNumber?: Digits;
  storeNumber?: Digits;
  terminalNumber?: Digits;
  /** The kind. */
  type: string;
  /** Reais. */
  value?: number;
  authorizationCode?: string;
  /** Of one attempt to pay: by it the provider finds what it was asked for. */
  contextUid?: string;
  date?: string;
}

/** As a search finds it. */
export interface Voucher {
  number: string;
  /** Reais. */
  value: number;
  /** "AVAILABLE", "USED" or "PROCESSING". */
  status?: string;
  /** Known here alone: it can't be chosen any more. */
  used?: boolean;
}

/** Vouchers of all kinds at the back office. */
export class VoucherService {
  constructor(private readonly app: App) {}

  /** A customer's own of one kind. */
  async searchByCustomer({ document, documentType }: CartCustomer, type: string): Promise<Voucher[]> {
    const { configService, httpService } = this.app;
    const { companyNumber, storeNumber, terminalNumber } = configService.config;
    const request = {
      customerDocument: { value: document, type: documentType },
      type,
      storeNumber,
      companyNumber,
      terminal: terminalNumber,
      nsu: configService.nsuControll.currentNSU(),
    };
    const answer = await httpService.post<{ vouchers?: Voucher[] }>("/v1/voucher/search", request, {
      needs: [],
    });
    return withAmount(answer.vouchers, "value");
  }

  /** The vouchers of a number, or of a customer by his document. */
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
      { needs: [] },
    );
    return withAmount(answer.vouchers, "value");
  }

  /** Puts this value onto a voucher. */
  create(request: VoucherRequest): Promise<void> {
    return this.tell("create", request);
  }

  /** A payment that was authorised counts. */
  confirm(request: VoucherRequest): Promise<void> {
    return this.tell("confirm", request);
  }

  /** Gives back a payment that was authorised, or may have been. */
  cancel(request: VoucherRequest): Promise<void> {
    return this.tell("cancel", request);
  }

  private async tell(what: string, request: VoucherRequest): Promise<void> {
    await this.app.httpService.post(`/v1/voucher/${what}`, request, { needs: [] });
  }
}
