import type { Digits } from "../foundation/BaseConfig";

/** What the card reader can do, by the codes that the app uses. */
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

/** What a transaction needs to know. */
export interface EFTTransactionParameters {
  /** None: the reader refuses. */
  transactionType?: number | undefined;
  /** Reais; as a text with two decimals. */
  amount?: Digits | undefined;
  operatorCode?: string | undefined;
  /** Of the payment that is given back. */
  originTransactionType?: number | undefined;
  transactionDate?: string | undefined;
  transactionNSU?: string | undefined;

  DDD?: string | undefined;
  phoneNumber?: string | undefined;
  mobileOperatorCode?: string | undefined;

  instalmentsNumber?: number | undefined;
  /** "AUTHORIZER": the card's administrator finances, else the store. */
  interestType?: string | undefined;
  hasInsurance?: boolean | undefined;
  charges?: number | undefined;
  processorCode?: Digits | undefined;
  paymentPlanCode?: string | undefined;

  /** The reader hands over the text of the QR code, to be shown here. */
  returnQRCodeString?: boolean | undefined;
  customerDocument?: string | undefined;
  listNotAcceptedVouchers?: string[] | undefined;

  typedCardNumber?: string | undefined;
  cardExpirationDate?: string | undefined;
  /** The network that is to take the card. */
  cardProcessor?: string | undefined;

  /** 1 and 2 when the card server wants a terminal activated once more. */
  activationOpCode?: number | undefined;
  /** False: no card is needed, and the customer asked for nothing. */
  usePinpad?: boolean | undefined;
}
