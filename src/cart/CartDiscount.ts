import type { App } from "../app";

export type CartDiscountSource =
  | "PRICE_CHANGE"
  | "CAMPAING"
  | "EXTERNAL_TOTAL_VALUE"
  | "PLAN"
  | "COUPON"
  | "CASHBACK"
  | "PRORATED"
  | "EMPLOYEE"
  | "FIRST_PURCHASE"
  | "LOYALTY_PROGRAM"
  | "RULE"
  | "MANUAL_RULE";

/** A discount of one line or of the whole sale. */
export interface CartDiscount {
  /** The promotion engine may send sources of its own. */
  source: CartDiscountSource | (string & Record<never, never>);
  /** "PERCENT": `value` is a percentage; anything else: an amount in reais. */
  type?: string;
  value: number;
  /** Quantity or percentage that the giver of the discount went by; only told. */
  factor?: number;
  /** Position in its list, set when it is added. */
  sequenceId?: number;
  /** Code of the campaign or coupon. */
  indentifierCode?: string;
  /** Code of the rule. */
  externalId?: string;
  /** The promotion engine gives it, though by a rule. */
  _byEngine?: boolean | undefined;
}

/** Tells the operator, and fails. */
export function refuseDiscount(app: App): never {
  app.alertService.error("Desconto inválido");
  throw new Error("Desconto inválido");
}
