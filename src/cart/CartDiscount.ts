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
  /** For information only: the quantity or percentage from which the discount was calculated. */
  factor?: number;
  /** Position in its list, set when it is added. */
  sequenceId?: number;
  /** Code of the campaign or coupon. */
  indentifierCode?: string;
  /** Code of the rule. */
  externalId?: string;
  /** Whether the promotion engine has given it. Its source may still be "RULE", as for discounts by the operator. */
  _byEngine?: boolean | undefined;
  /** What somebody gave on the whole sale, and the value of its goods at that moment. */
  _grant?: { type?: string | undefined; value: number; goods: number };
  /** Only for cashback that is spent on this sale: the number of payments before the one that has brought it. */
  _since?: number;
}

/** Tells the operator that the discount is invalid, and throws. */
export function refuseDiscount(app: App): never {
  app.alertService.error("Desconto inválido");
  throw new Error("Desconto inválido");
}
