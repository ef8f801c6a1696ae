import type { App } from "../app";
import type { Digits } from "../foundation/BaseConfig";
import type { Instalment } from "./PaymentPlan";

/** The terms of the credit. Amounts are in reais. */
interface CreditTerms {
  chargeValue?: number | undefined;
  downPaymentValue?: number | undefined;
  insuranceCode?: string | undefined;
  insuranceTotalValue?: number | undefined;
  insurancePaymentValue?: number | undefined;
  insuranceDownPaymentValue?: number | undefined;
  installments?: Instalment[] | undefined;
}

export interface InstallmentPlanAuthRequest extends CreditTerms {
  transactionKey: object;
  customer: object | undefined;
  operatorCode: string | undefined;
  fiscalItems: object[];
  totalValue: number;
  /** The key of the last answer, while the credit is under review. */
  retryKey: string | null;
}

export interface InstallmentPlanAuthResult extends CreditTerms {
  /** "AUTHORIZED", or "AUTHORIZING" when the app has to ask again. */
  paymentStatus?: string;
  retryKey?: string;
  rates?: { type?: string; values?: { chronoUnit?: string; value?: number }[] }[];
  insuranceDrawNumber?: string;
  insurancePolicyNumber?: string;
  contractType?: string;
  contractNumber?: Digits;
}

/** Asks for the store's own credit. A provider behind the back office grants it. */
export class InstallmentPlanService {
  constructor(private readonly app: App) {}

  auth(request: InstallmentPlanAuthRequest): Promise<InstallmentPlanAuthResult> {
    // Without a key from the provider, it can't recognise a repeated request.
    const once = !request.retryKey;
    const options = { provider: this.provider, needs: ["paymentStatus"], once } as const;
    return this.app.httpService.post("/v1/installment-plan/auth", request, options);
  }

  /** The credit that a customer has left, in reais. */
  searchAvailableCredit(customer: {
    identificationType: string | undefined;
    identification: string | undefined;
  }): Promise<{ availableCredit?: number }> {
    const path = "/v1/installment-plan/available-credit";
    return this.app.httpService.get(path, customer, { provider: this.provider, needs: [] });
  }

  private get provider(): string | null | undefined {
    return this.app.configService.config.business.installment_plan_provider;
  }
}
