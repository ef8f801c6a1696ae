import type { Digits } from "../foundation/BaseConfig";
import { formatMoney } from "../foundation/money";
import { type Text, text } from "../shell/text";
import { type SalePayment, SalePaymentTypes } from "./SalePayment";

/** What the operator reads when the payments of a sale go back. */
export function undoNotice(nsu: Digits, value: number, payments: readonly SalePayment[]): Text {
  const total = formatMoney(value);
  const isPix = ({ type, paymentProvider }: SalePayment) =>
    type === SalePaymentTypes.SALE_E_WALLET_PAYMENT && paymentProvider?.id === "QR_QUOR";
  return payments.some(isPix)
    ? text`Pagamentos existentes foram desfeitos.<br>Não se preocupe!<br>Caso você tenha efetuado o PIX, ele será estornado em até 48 horas.<br>Valor total estornado: ${total}<br>NSU: ${nsu}`
    : text`Pagamentos existentes foram desfeitos.<br>Valor total estornado: ${total}<br>NSU: ${nsu}`;
}

/** What was paid so is between the customer and the store: nobody gives it back from here. */
export function isLasting(paymentMethod: string | undefined): boolean {
  return paymentMethod === "INSTALLMENT_PLAN" || paymentMethod === "VOUCHER_ASSURANT";
}
