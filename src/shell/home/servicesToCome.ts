import type { App } from "../../app";
import type { Digits } from "../../foundation/BaseConfig";

/**
 * What is asked of services that the app does not have yet. Until one joins `App`, nothing that needs it is shown;
 * its line here goes then.
 */
export interface ServicesToCome {
  /** Will be a part of `covenantService`. */
  covenantChoice?: {
    checkAvoidCovenantMenu(): Promise<void>;
    /** Of the sale. */
    currentCovenant?: Covenant;
  };
  fiscalMenuModal?: { open(): Promise<void> };
  installmentPlanService?: {
    searchAvailableCredit(request: {
      identificationType: string | undefined;
      identification: string | undefined;
    }): Promise<{ availableCredit?: number }>;
  };
}

export interface Covenant {
  code?: string;
  /** It may pay. */
  paymentCovenant?: unknown;
  covenantAuth?: { availableCredit?: Digits };
}

export function servicesToCome(app: App): ServicesToCome & Pick<App, "cartService"> {
  return app;
}
