import type { App } from "../../app";
import type { Digits } from "../../foundation/BaseConfig";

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

/** Vouchers of all kinds at the back office. */
export class VoucherService {
  constructor(private readonly app: App) {}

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
