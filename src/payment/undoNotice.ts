import type { App } from "../app";
import type { Digits } from "../foundation/BaseConfig";
import { dayAndTime } from "../foundation/days";
import { MathUtils } from "../foundation/MathUtils";
import { formatMoney } from "../foundation/money";
import { type Text, text } from "../shell/text";
import { isOfOrder, type SalePayment, SalePaymentTypes } from "./SalePayment";

/** The menu of the LIO terminal in which the operator gives money back by hand: no app can do that. */
export const MINHA_LIO = "Minha LIO > Cancelamento de vendas";
/** The methods that this terminal takes as card payments. */
const CARDS = ["CREDIT", "CREDIT_WITH_INSTALMENTS", "DEBIT"];
/** The methods whose money lies in the drawer, with the operators' names for it. */
const IN_DRAWER = { CASH: "dinheiro", CHECK: "cheque" };

/**
 * The text that tells the operator how much of these payments goes back to the customer, and how much of it he has to
 * give back himself. Returns undefined when nothing goes back.
 */
export function undoNotice(app: App, nsu: Digits, payments: readonly SalePayment[]): Text | undefined {
  const givenBack = payments.filter(
    (payment) => !isOfOrder(payment) && !isLasting(payment.paymentCodeMethod),
  );
  if (!givenBack.length) return undefined;
  const value = paidBy(app, givenBack);
  const byHand = paidBy(
    app,
    givenBack.filter(({ paymentCodeMethod, paymentGroupId }) =>
      isByHand(app, paymentCodeMethod, paymentGroupId),
    ),
  );
  const total = formatMoney(MathUtils.subtract(value, byHand));
  const left = formatMoney(byHand);
  const isPix = ({ type, paymentProvider }: SalePayment) =>
    type === SalePaymentTypes.SALE_E_WALLET_PAYMENT && paymentProvider?.id === "QR_QUOR";
  if (byHand && byHand >= value)
    return text`O cartão continua cobrado.<br>A cancelar em Minha LIO: ${left}<br>NSU: ${nsu}`;
  const end = byHand ? `${total}\nCartão, a cancelar em Minha LIO: ${left}` : total;
  const last = `${nsu}${toHandBack(app, givenBack)}`;
  return givenBack.some(isPix)
    ? text`Pagamentos existentes foram desfeitos.<br>Não se preocupe!<br>Caso você tenha efetuado o PIX, ele será estornado em até 48 horas.<br>Valor total estornado: ${end}<br>NSU: ${last}`
    : text`Pagamentos existentes foram desfeitos.<br>Valor total estornado: ${end}<br>NSU: ${last}`;
}

/**
 * The last lines of a notice: they tell the cashier how much he has to hand back from the drawer. Empty when that is
 * nothing.
 */
export function toHandBack(app: App, payments: readonly SalePayment[]): string {
  const lines = Object.entries(IN_DRAWER).map(([method, name]) => {
    const own = payments.filter((each) => each.paymentCodeMethod === method && !isOfOrder(each));
    return own.length ? `\nTotal em ${name} para devolução: ${formatMoney(paidBy(app, own))}` : "";
  });
  return lines.join("");
}

/** What the customer has paid by these payments, with the interest of their plans. */
function paidBy({ configService }: App, payments: readonly SalePayment[]): number {
  const { apply_charges_on_payment_value: isCharged } = configService.config.business;
  return payments.reduce((total, { chargeValue, paymentValue }) => {
    const paid = isCharged === true ? paymentValue : MathUtils.add(paymentValue, chargeValue);
    return MathUtils.add(total, paid);
  }, 0);
}

/** Tells in short that payments are undone, with only those amounts that the cashier has to hand back. */
export function shortUndoNotice(app: App, payments: readonly SalePayment[] = []): string {
  const notice = "Pagamentos existentes foram desfeitos";
  const but = app.configService.device.lio ? `, menos os de cartão: cancele-os em ${MINHA_LIO}` : "";
  return `${notice}${but}.${toHandBack(app, payments)}`;
}

/**
 * Whether only the operator can give back a payment by this method. What came through a link, whose number is `link`, goes
 * back with the link.
 */
export function isByHand(
  { configService }: App,
  paymentMethod: string | undefined,
  link?: string | undefined,
): boolean {
  return configService.device.lio && !link && CARDS.includes(paymentMethod ?? "");
}

/**
 * Whether a payment by this method can't be given back from here: it is settled between the customer and the store, or
 * it has come through a link that stays with its order.
 */
export function isLasting(paymentMethod = ""): boolean {
  return ["INSTALLMENT_PLAN", "VOUCHER_ASSURANT", "PAYMENT_LINK"].includes(paymentMethod);
}

/**
 * The day, time and number by which an operator finds a payment, also on another day: "10/03/2027 às 14:07 (NSU 512)".
 * Midnight is left out, because some back offices know only the day of a sale.
 */
export function momentOf({ date, nsu }: { date: number | string; nsu: Digits }): string {
  const moment = dayAndTime(typeof date === "number" ? new Date(date) : date);
  return `${moment.replace(" 00:00", "").replace(" ", " às ")} (NSU ${nsu})`;
}
