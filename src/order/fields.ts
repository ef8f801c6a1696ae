import type { SaleCart } from "../cart/SaleCart";

type Row = readonly [loaded: "orders" | "sale", ordered: "always" | "once" | "never"];

/**
 * Tells for each field of a sale what happens to it between sale and order. Lines and payments are converted elsewhere.
 * - `loaded`: whose value the sale has after orders were loaded, theirs or its own.
 * - `ordered`: when an order gets the sale's value. "once": when the order is made. "always": also when a loaded order
 *   gets a payment link.
 * A new field of the sale needs a row here; without it the code doesn't compile.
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

  // In an order, the payments are in `orderPayments`.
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

/** The fields of a sale that orders bring. They are undefined where the orders have no value. */
export type OfOrders = {
  [Field in keyof Fields as Fields[Field][0] extends "orders" ? Field : never]: SaleCart[Field] | undefined;
};

export function fieldsFor(ordered: Row[1]): string[] {
  return Object.entries(fields).flatMap(([field, row]) => (row[1] === ordered ? field : []));
}
