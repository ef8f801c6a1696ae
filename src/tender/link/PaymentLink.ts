import type { CartItem } from "../../cart/CartItem";
import type { NonFiscalItem } from "../../cart/SaleCart";
import type { CartCustomer } from "../../customer/CartCustomer";
import type { Digits } from "../../foundation/BaseConfig";
import type { OrderLine } from "../../order/Order";

/** A page where a customer is to pay. */
export interface PaymentLinkCheckoutRequest {
  companyNumber: string;
  storeNumber: Digits;
  operatorName: string;
  operatorCode: string;
  terminalNumber: Digits;
  /** Of the link; of an order's, the one that it replaces. */
  orderNumber?: string | undefined;
  nsu: number;
  /** Reais. */
  totalValue: number;
  customer: CartCustomer;
  fiscalItems: CartItem[] | OrderLine[];
  paymentPlans?: PaymentLinkPlans;
  messageProtocol?: string;
  /** Of the order that is paid through it. */
  orderServerOrderNumber?: string | undefined;
}

/** How the customer may pay there. */
export interface PaymentLinkPlans {
  acceptedMethod: string[];
  /** Of two means together. */
  acceptedMethodsCombination: string[][];
  acceptedBrand: string[];
  /** The amount is not rounded. */
  installments: { installment: number; amount: number; withInterest: boolean }[];
}

/** What a customer is written: a text, or the name of a template. */
export interface PaymentLinkMessageResult {
  message: string;
  messageContentType?: string;
  messageContentParameters?: unknown;
}

export interface PaymentLinkCheckoutResult extends PaymentLinkMessageResult {
  accessUrl: string;
  /** The link's, as the back office knows it. */
  orderNumber: string;
}

export interface PaymentLinkStatusResult {
  /** "USED" by a customer who has paid or tried to. */
  urlPaymentStatus: "ACTIVE" | "USED" | "INACTIVE" | "EXPIRED";
  checkoutUrl?: string;
}

/** What was paid through a link. */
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
