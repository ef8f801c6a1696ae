import type { App } from "../app";
import type { EFTTransactionParameters } from "../eft/transactionType";
import type { CallOptions } from "../foundation/HttpService";
import { lastDigits, withAmount } from "../foundation/values";

/** Credit for a prepaid phone. */
export interface MobileRechargeOption {
  code: string;
  /** In reais. The phone gets as much credit as it costs. */
  value: number;
  description: string;
}

interface MobileRechargeResult {
  companyReceipt?: string;
  customerReceipt?: string;
}

/** Credit for prepaid phones, by the back office or through the card reader. Phone numbers have 11 digits. */
export class MobileRechargeService {
  constructor(private readonly app: App) {}

  /** Whether the back office checks and loads the phones. Otherwise the card reader does. */
  isQWSMode(): boolean {
    return this.app.configService.config.business.mobile_recharge_mode === "QWS";
  }

  /** The credits that are on offer, if they have a price. */
  async searchOptions(): Promise<MobileRechargeOption[]> {
    const answer = await this.post<{ mobileRechargeOptions?: MobileRechargeOption[] } | null>("options");
    const options = withAmount(answer?.mobileRechargeOptions, "value");
    return options.map((option) => ({
      ...option,
      description: `${option.description || "Recarga Digital"}`,
    }));
  }

  /** Fails when the number can't be loaded. Any other answer counts as a yes. */
  async validate(phoneNumber: string, amount: number): Promise<void> {
    await this.post("validate", this.request(phoneNumber, amount), {});
  }

  /** Loads the phone. Nobody can take this back. */
  async recharge(phoneNumber: string, amount: number): Promise<MobileRechargeResult> {
    const request = this.request(phoneNumber, amount);
    // The number is not unique, so the server can't recognise a repeated attempt: it would load the phone twice.
    const options = { needs: [], once: true };
    return (await this.post<MobileRechargeResult | null>("recharge", request, options)) ?? {};
  }

  /** The parameters of the card reader's transaction. */
  cardParameters(phoneNumber: string, amount: number): EFTTransactionParameters {
    return {
      operatorCode: this.app.userService.operatorCode(),
      amount,
      mobileOperatorCode: "LD",
      DDD: phoneNumber.slice(0, 2),
      phoneNumber: phoneNumber.slice(2, 11),
    };
  }

  private request(phoneNumber: string, amount: number) {
    const { storeNumber, terminalNumber } = this.app.configService.config;
    const nsu = this.app.configService.nsuControll.currentCartNSU();
    const transactionId = lastDigits(storeNumber, 4) + lastDigits(terminalNumber, 3) + lastDigits(nsu, 1);
    return { transactionId, phoneNumber, amount };
  }

  private post<T>(what: string, request?: object, options: CallOptions<T> = { needs: [] }): Promise<T> {
    return this.app.httpService.post<T>(`/v1/mobile-recharge/${what}`, request, options);
  }
}
