import type { App } from "../../app";
import type { CartCustomer } from "../../customer/CartCustomer";
import { localTime } from "../../foundation/json";
import { type DetailedPayment, SalePaymentTypes } from "../../payment/SalePayment";
import type { PaymentLinkTransaction } from "./PaymentLink";
import { PAID } from "./PaymentLinkService";
import { receiverOf } from "./receiverOf";

interface LinkPayment extends DetailedPayment {
  paymentCodeMethod: string;
  paymentValue: number;
}

/**
 * Makes the sale's records of the payments that came through a link. Fails for a kind of payment that the sale can't
 * have.
 */
export function linkPayments(
  app: App,
  linkNumber: string,
  transactions: PaymentLinkTransaction[],
): LinkPayment[] {
  const payer = receiverOf(app.cartService.cart.paymentLinkSettings.messageReceiverCustomer);
  return paidOf(transactions).map((transaction) => recordOf(app, transaction, linkNumber, payer));
}

/** The transactions that brought money. If a customer tried several cards, some may have been refused. */
export function paidOf(transactions: PaymentLinkTransaction[]): PaymentLinkTransaction[] {
  return transactions.filter(({ amount, status }) => PAID.includes(status) && amount > 0);
}

function recordOf(
  app: App,
  transaction: PaymentLinkTransaction,
  paymentGroupId: string,
  paymentCustomer: CartCustomer,
): LinkPayment {
  const { amount, id, installments, nsu, type } = transaction;
  const { customerPaymentVoucher, paymentChannel, paymentProvider } = transaction;
  const record = {
    type: "SalePixPayment",
    paymentCodeMethod: type,
    paymentTransactionId: id,
    paymentAuthorizationNSU: nsu,
    paymentGroupId,
    paymentValue: amount,
    numberOfInstallments: installments,
    // The provider doesn't say when the instalments are due.
    installments: [],
    paymentMethodIndicator: Number(installments) > 1 ? 1 : 0,
    paymentCustomer,
    paymentProvider,
    paymentChannel,
    customerPaymentVoucher,
    paymentOrigin: originOf(app),
  };
  if (type === "PIX") return record;
  if (type !== "CREDIT" && type !== "DEBIT")
    throw new Error(`Forma de pagamento retornada do link ainda não suportada: '${type}'.`);
  return {
    ...record,
    type: SalePaymentTypes.SALE_TEF_PAYMENT,
    paymentAuthorizerNSU: transaction.authorizerNsu,
    // In a provider's test environment this code is missing.
    paymentAuthorizerCode: transaction.authorizerCode || "0000",
    paymentAuthorizationCode: transaction.authorizationCode,
    acquirerName: transaction.authorizerName,
    paymentAuthorizerCNPJ: transaction.authorizerCNPJ,
    paymentAuthorizerBrandName: transaction.card?.brandCard,
    cardNumber: transaction.card?.bin,
  };
}

/** Identifies the sale as the origin of the payment. */
function originOf({ cartService, configService, platform }: App) {
  const { companyNumber, storeNumber, terminalNumber } = configService.config;
  const day = localTime(platform.clock.now()).slice(0, 10).replace(/-/g, "");
  const numbers = [companyNumber, storeNumber, terminalNumber, day, cartService.cart.nsu];
  return {
    type: "SALE",
    id: numbers.map((number) => `${number}`.padStart(5, "0")).join("_"),
    application: { id: "HALVIX_MOBILE", vendor: { id: "QUOR" } },
  };
}
