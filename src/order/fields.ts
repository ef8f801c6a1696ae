import type { SaleCart } from "../cart/SaleCart";

type Row = readonly [loaded: "orders" | "sale", ordered: "always" | "once" | "never"];

/**
 * What a sale and its orders give each other; lines and payments go ways of their own. `loaded`: whose value the sale has
 * once orders are in it, theirs or its own. `ordered`: when an order gets the value of the sale, "once" being when it is made,
 * "always" also when a link is to pay an order that was loaded. A field of the sale that doesn't stand here doesn't compile.
 */
export const fields = {
  companyNumber: ["sale", "always"],
  storeNumber: ["sale", "always"],
  terminalNumber: ["sale", "always"],
  operatorCode: ["orders", "always"],
  nsu: ["sale", "always"],
  orderRetrieved: ["orders", "never"],
  changeAuthorizations: ["orders", "always"],
  destinationStoreNumber: ["orders", "once"],

  fiscalItems: ["sale", "always"],
  serviceItems: ["sale", "never"],
  nonFiscalItems: ["orders", "always"],

  totalValue: ["sale", "always"],
  totalDiscount: ["sale", "never"],
  additionalCharge: ["orders", "once"],
  cashChange: ["sale", "once"],

  discounts: ["orders", "always"],
  promotions: ["sale", "never"],
  campaignsPayment: ["sale", "never"],
  campaignPaymentTotalDiscount: ["sale", "never"],
  giftsQuantity: ["sale", "never"],
  suggestions: ["sale", "never"],
  giftBenefits: ["sale", "never"],
  coupons: ["sale", "never"],
  loyalty: ["sale", "never"],
  usedCashback: ["sale", "once"],
  firstPurchaseDiscountValue: ["sale", "once"],

  customer: ["orders", "always"],
  fiscalCustomer: ["orders", "always"],

  // An order has them as `orderPayments`.
  salePayments: ["sale", "never"],
  confirmedPayments: ["sale", "once"],
  paymentLinkSettings: ["sale", "never"],
  insuranceData: ["sale", "once"],
  genericOrderPaymentsFinancialDocuments: ["sale", "once"],

  currentOrder: ["orders", "never"],
  orderNumber: ["orders", "once"],
  orderStatus: ["orders", "never"],
  originSystem: ["orders", "once"],
  orderDate: ["orders", "once"],
  externalOrderCode: ["orders", "once"],
  cupomFooterNote: ["orders", "once"],
  additionalInformations: ["orders", "once"],
  mergedOrders: ["orders", "once"],
  deliveryOption: ["orders", "never"],
  orderChecking: ["orders", "once"],
  deliveryAddress: ["orders", "once"],
  showroomingInfo: ["sale", "never"],
  prescriptions: ["sale", "never"],
} as const satisfies Record<keyof SaleCart, Row>;

type Fields = typeof fields;

/** All that orders tell the sale; nothing where they don't know it. */
export type OfOrders = {
  [Field in keyof Fields as Fields[Field][0] extends "orders" ? Field : never]: SaleCart[Field] | undefined;
};

export function fieldsFor(ordered: Row[1]): string[] {
  return Object.entries(fields).flatMap(([field, row]) => (row[1] === ordered ? field : []));
}
