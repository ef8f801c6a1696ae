import type { Digits } from "../foundation/BaseConfig";

/** The kinds of payment that more than their own screen must know. */
export const SalePaymentTypes = {
  SALE_TEF_PAYMENT: "SaleTEFPayment",
  SALE_PRIVATE_LABEL_PAYMENT: "SalePrivateLabelPayment",
  SALE_GIFTCARD_PAYMENT: "SaleGiftCardPayment",
  SALE_COVENANT_PAYMENT: "SaleCovenantPayment",
  SALE_VOUCHER_ASSURANT_PAYMENT: "SaleVoucherAssurantPayment",
  SALE_VOUCHER_GIVEX_PAYMENT: "SaleVoucherGivexPayment",
  SALE_VOUCHER_SAFE_PAYMENT: "SaleVoucherSafePayment",
  SALE_VOUCHER_HALVIX_PAYMENT: "SaleVoucherHalvixPayment",
  SALE_VOUCHER_OMNI_PAYMENT: "SaleVoucherOmniPayment",
  SALE_VOUCHER_PAYMENT: "SaleVoucherPayment",
  SALE_E_WALLET_PAYMENT: "SaleEWalletPayment",
  CARD_STATEMENT_PAYMENT: "CardStatementPayment",
  /** Only on its way to the payment queue; never in a sale. */
  SALE_PAYMENT_LINK: "SalePaymentLink",
} as const;

/** A payment that a provider is being asked for: what is known of it by then. */
export type PendingPayment = Partial<SalePayment> & Pick<SalePayment, "type">;

/** One payment received. Each kind adds fields of its own. */
export interface SalePayment {
  type: string;
  /** Position in the sale, from 0. */
  paymentSequence?: number;
  paymentCodeMethod?: string;
  /** Reais. Some kinds tell them as a text. */
  paymentValue: Digits;
  paymentCodePlan?: Digits;
  paymentCodeEvent?: Digits | undefined;
  chargeValue?: number;
  installments?: { paymentSequence?: Digits }[];
  paymentProvider?: { id?: string };
  paymentAuthorizationNSU?: Digits;
  paymentAuthorizationCode?: string;
  voucherNumber?: Digits;
  /** The payment link through which it was made. */
  paymentGroupId?: string;
  /** "ORDER": it came with an order that was loaded into the sale. */
  paymentOrigin?: { type?: string; id?: string | undefined; application?: object };
  /** Of an order's payment: by the store's own card. */
  _privateLabel?: boolean;
  /** Of an order's payment: "CONFIRMED" when that is done already. */
  paymentState?: string;
}

/** The same with what only the back office reads of its kind. */
export interface DetailedPayment extends SalePayment {
  [field: string]: unknown;
}

/** An order had paid it before. */
export function isOfOrder({ paymentOrigin, paymentState }: SalePayment): boolean {
  return paymentOrigin?.type === "ORDER" && paymentState === "CONFIRMED";
}
