import type { NonFiscalItem } from "../cart/SaleCart";
import type { AdditionalServicePlan } from "./ServiceSaleService";

/** A service plan that is sold with a product. */
export class PlanLine implements NonFiscalItem {
  readonly value: number;
  readonly externalCode: string | undefined;
  readonly warrantyPeriod: number | undefined;
  readonly warrantyValue: number;
  readonly nonFiscalOperationType: string;
  readonly branch: unknown;
  readonly branchId: unknown;
  /** These two are only for the screen of the cart. */
  readonly description: string | undefined;
  readonly automationCode: string;

  constructor(plan: AdditionalServicePlan) {
    this.value = plan.value;
    this.externalCode = plan.uid;
    this.warrantyPeriod = plan.warrantyPeriod;
    this.warrantyValue = plan.value;
    this.nonFiscalOperationType = plan.type;
    this.branch = plan.branch;
    this.branchId = plan.branchId;
    this.description = plan.description;
    this.automationCode = plan.id;
  }

  toJSON(): object {
    const { automationCode, description, ...sent } = this;
    return sent;
  }
}
