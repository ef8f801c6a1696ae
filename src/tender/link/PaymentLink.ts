import type { CartItem } from "../../cart/CartItem";
import type { NonFiscalItem } from "../../cart/SaleCart";
import type { CartCustomer } from "../../customer/CartCustomer";
import type { Digits } from "../../foundation/BaseConfig";
import type { OrderLine } from "../../order/Order";

/** A request for a page where a customer pays. */
export interface PaymentLinkCheckoutRequest {
  companyNumber: string;
  storeNumber: Digits;
  operatorName: string;
  operatorCode: string;
  terminalNumber: Digits;
  /** The number of the link. For an order, that of the link that is replaced. */
  orderNumber?: string | undefined;
  nsu: number;
  /** Reais. */
  totalValue: number;
  customer: CartCustomer;
  fiscalItems: CartItem[] | OrderLine[];
  paymentPlans?: PaymentLinkPlans;
  messageProtocol?: string;
  /** The number of the order that the link pays. */
  orderServerOrderNumber?: string | undefined;
}

/** The ways to pay that the page offers. */
export interface PaymentLinkPlans {
  acceptedMethod: string[];
  /** Pairs of methods that pay together. */
  acceptedMethodsCombination: string[][];
  acceptedBrand: string[];
  /** The amounts are not rounded. */
  installments: { installment: number; amount: number; withInterest: boolean }[];
}

/** A message to the customer: a text, or the name of a template. */
export interface PaymentLinkMessageResult {
  message: string;
  messageContentType?: string;
  messageContentParameters?: unknown;
}

export interface PaymentLinkCheckoutResult extends PaymentLinkMessageResult {
  accessUrl: string;
  /** The number of the link at the back office. */
  orderNumber: string;
}

export interface PaymentLinkStatusResult {
  /** "USED" once the customer has paid, or tried to. */
  urlPaymentStatus: "ACTIVE" | "USED" | "INACTIVE" | "EXPIRED";
  checkoutUrl?: string;
}

/** The payments that came through a link. */
export interface PaymentLinkTransactionResult {
  transactionStatus: string;
  orderNumber: string;
  requestId?: string;
  transactions: PaymentLinkTransaction[];
}

export interface PaymentLinkTransaction {
  id?: string;
  /** "CREDIT", "DEBIT" or "PIX". */
  type: string;
  status: string;
  /** Reais. */
  amount: number;
  nsu?: string;
  installments?: number;
  authorizerNsu?: string;
  authorizerCode?: string;
  authorizationCode?: string;
  authorizerName?: string;
  authorizerCNPJ?: string;
  card?: { brandCard?: string; bin?: string };
  paymentProvider?: { id?: string };
  paymentChannel?: string;
  customerPaymentVoucher?: string;
}

export interface PaymentLinkMessageRequest {
  paymentUrl: string | undefined;
  totalValue: number;
  storeNumber: Digits;
  orderDate: string | undefined;
  customer: CartCustomer;
  fiscalItems: OrderLine[];
  nonFiscalItems: NonFiscalItem[];
  messageType: "CHECKOUT";
  messageProtocol: string;
}
