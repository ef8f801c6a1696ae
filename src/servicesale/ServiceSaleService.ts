import type { App } from "../app";
import type { SaleCart } from "../cart/SaleCart";
import type { SaleInfo } from "../catalog/SaleInfo";
import { cloneObject, withAmount } from "../foundation/values";

/** A warranty or insurance that can be sold with a product. */
export interface AdditionalServicePlan {
  id: string;
  /** The provider's name for the plan. */
  uid?: string;
  type: string;
  description?: string;
  /** Reais. */
  value: number;
  /** Months. */
  warrantyPeriod?: number;
  branch?: unknown;
  branchId?: unknown;
}

/** Service plans sold with products. */
export class ServiceSaleService {
  constructor(private readonly app: App) {}

  /** The plans for this product that have a price. */
  async fetchServices({ productCode, unitValue }: SaleInfo): Promise<{ services: AdditionalServicePlan[] }> {
    const { httpService, configService } = this.app;
    const { storeNumber, terminalNumber } = configService.config;
    const body = { storeNumber, terminalNumber, productCode, unitValue };
    const answer = await httpService.post<{ services?: AdditionalServicePlan[] } | null>(
      "/v1/warranty/search",
      body,
      { needs: [], optional: true },
    );
    return { services: withAmount(answer?.services, "value") };
  }

  /** Copies the cart, without the fields of its plans that are only for this app. */
  prepareServices(cart: SaleCart): SaleCart {
    const copy = cloneObject(cart);
    for (const plan of copy.fiscalItems.flatMap((line) => line.nonFiscalItems ?? [])) {
      delete plan.description;
      delete plan.automationCode;
    }
    return copy;
  }
}
