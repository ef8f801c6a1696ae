import type { Digits } from "../foundation/BaseConfig";

/** The app's codes for what the card reader can do. */
export const transactionType = {
  CREDIT: 1,
  DEBIT: 2,
  CREDIT_WITH_INSTALMENTS: 3,
  MOBILE_RECHARGE: 13,
  /** Reads a card, and takes nothing. */
  TRAIL_READ: 38,
  PELLOR_CBR: 39,
  CHECK_PHONE_NUMBER: 131,
  DEBIT_INVOICE: 216,
  CONDUCTOR_CREDIT_BOOK: 391,
  CONDUCTOR_CARD_STATEMENT: 392,
  /** Gives a payment of an earlier sale back. */
  CANCEL: 4,
  ACTIVATE_TERMINAL: 17,
  ACTIVATE_PROVIDED_TERMINAL: 100,
  SITEF_QR: 40,
  /** Registers a card statement that was paid here. */
  PELLOR_BILLING_PAYMENT: 41,
} as const;

export interface EFTTransactionParameters {
  /** Without a type the reader refuses the transaction. */
  transactionType?: number | undefined;
  /** In reais. A text has two decimals. */
  amount?: Digits | undefined;
  operatorCode?: string | undefined;
  /** The type, date and number of the payment that is given back. */
  originTransactionType?: number | undefined;
  transactionDate?: string | undefined;
  transactionNSU?: string | undefined;

  DDD?: string | undefined;
  phoneNumber?: string | undefined;
  mobileOperatorCode?: string | undefined;

  instalmentsNumber?: number | undefined;
  /** "AUTHORIZER" when the card's administrator finances the instalments. Otherwise the store does. */
  interestType?: string | undefined;
  hasInsurance?: boolean | undefined;
  charges?: number | undefined;
  processorCode?: Digits | undefined;
  paymentPlanCode?: string | undefined;

  /** The reader returns the text of the QR code, so that the app can show it. */
  returnQRCodeString?: boolean | undefined;
  customerDocument?: string | undefined;
  listNotAcceptedVouchers?: string[] | undefined;

  typedCardNumber?: string | undefined;
  cardExpirationDate?: string | undefined;
  /** The network that is to take the card. */
  cardProcessor?: string | undefined;

  /** 1 or 2 when the card server wants the activation to be repeated. */
  activationOpCode?: number | undefined;
  /** False when no card is needed and the customer is not asked anything. */
  usePinpad?: boolean | undefined;
}
