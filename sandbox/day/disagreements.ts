import type { DetailedPayment } from "../../src/payment/SalePayment";
import { transactionType } from "../../src/eft/transactionType";
import type { BookEntry } from "../backOffice/Books";
import { isStockOfOrder } from "../backOffice/orders";
import type { CardPayment } from "../devices/cardNetwork";
import type { World } from "../world";

/** How sales record payments, by their providers: the type, and the field that tells which one it is. */
const records: Record<string, [type: RegExp, sign: string]> = {
  card: [/TEF|card/, "paymentAuthorizationNSU"],
  covenant: [/covenant/i, "paymentAuthorizationNSU"],
  "e-wallet": [/e-?wallet/i, "paymentId"],
  giftcard: [/giftcard/i, "paymentAuthorizationNSU"],
  paymentlink: [/./, "paymentGroupId"],
  privatelabel: [/privatelabel/i, "paymentAuthorizationNSU"],
  storecredit: [/InstallmentPlan|storecredit/, "contractNumber"],
  voucher: [/voucher/i, "voucherNumber"],
};

const sumOf = (values: unknown[]) => Math.round(values.reduce<number>((sum, value) => sum + Number(value ?? 0), 0) * 100) / 100;

/**
 * What is wrong, in words, when the books of all providers are laid beside the sales and orders. Everything has had its
 * time, and the next sale is still empty. `notices`: open payments that the operator was told of.
 */
export function disagreements({ backOffice, files, tef }: World, notices: number): string[] {
  const { billPayments, books, giftCards, orders, reservations, sales, vouchers } = backOffice.data;
  const wrong: string[] = [];
  const say = (what: string, about: object) => wrong.push(`${what}: ${JSON.stringify(about)}`);

  // What the card reader loads onto phones, or tells the processor of a card statement, is no payment.
  const { MOBILE_RECHARGE, PELLOR_BILLING_PAYMENT } = transactionType;
  const isOther = ({ type }: CardPayment) => [`${MOBILE_RECHARGE}`, `${PELLOR_BILLING_PAYMENT}`].includes(type);
  const others = tef.payments.filter(isOther);
  const entries = books.entries.filter(({ id, provider }) => provider !== "card" || !others.some(({ number }) => number === id));

  // Without their sale they cost nobody anything.
  const open = entries.filter(({ provider, state }) => state === "open" && !["storecredit", "TAVO"].includes(provider));
  if (open.length > notices) say("nobody knows what becomes of", open);

  const made = sales.filter(({ state }) => state === "confirmed");
  const counted = new Set<BookEntry>();
  const count = (sale: object, isReturned: boolean, entries: BookEntry[]) => {
    for (const entry of entries) counted.add(entry);
    if (entries.length && !isReturned && !entries.some(({ state }) => state === "confirmed"))
      say("sold without its payment", { entries, sale });
  };
  const entriesOf = (payment: DetailedPayment) =>
    entries.filter((entry) => {
      const { id, provider } = entry;
      const place = books.entries.indexOf(entry);
      const [type, sign = ""] = records[provider] ?? [];
      // Some are told by their place in the books, vouchers by their own number.
      const voucher = vouchers.find(({ payments }) => payments.includes(entry));
      // A sale of services leaves the type out.
      return type?.test(payment.type ?? provider) && [id, `${place + 1}`, voucher?.number].includes(`${payment[sign]}`);
    });

  for (const { nsu, orders: paid, returned, sale } of made) {
    const { insuranceData, salePayments, totalValue, usedCashback } = sale;
    for (const payment of salePayments) count({ nsu }, returned !== undefined, entriesOf({ ...payment }));
    const isOfSale = ({ id, provider }: BookEntry) =>
      provider === "cashback"
        ? usedCashback && id.startsWith(`${usedCashback.saleId}`)
        : provider === "TAVO" && id === insuranceData.authorizationNumber;
    for (const provider of ["cashback", "TAVO"])
      count({ nsu }, returned !== undefined, books.entries.filter((entry) => entry.provider === provider && isOfSale(entry)));

    // Some payments tell their charges as a part of their value.
    const value = sumOf(salePayments.map(({ paymentValue }) => paymentValue));
    const charges = sumOf(salePayments.map(({ chargeValue }) => chargeValue));
    if (value < totalValue || value > sumOf([totalValue, charges])) say(`${value} paid for ${totalValue}`, { nsu });
    if (made.some((other) => other.nsu !== nsu && other.orders.some((number) => paid.includes(number))))
      say("an order was paid twice", paid);
  }

  for (const { data, state } of billPayments)
    if (state === "confirmed") for (const payment of data.payments) count(data.transactionKey, false, entriesOf(payment as never));

  const isOfOrder = ({ id }: BookEntry) =>
    orders.some(
      ({ orderPayments, status }) =>
        status !== "CANCELED" && orderPayments?.some((each) => `${each.paymentAuthorizationNSU}` === id),
    );
  const lost = entries.filter(
    (entry) => entry.state === "confirmed" && entry.value > 0 && !counted.has(entry) && !isOfOrder(entry),
  );
  if (lost.length) say("taken for nothing", lost);
  for (const provider of Object.keys(records)) {
    if (provider === "paymentlink") continue;
    const taken = sumOf(entries.filter((e) => e.provider === provider && e.state === "confirmed" && e.value > 0).map((e) => e.value));
    const ofBills = billPayments.filter(({ state }) => state === "confirmed").flatMap(({ data }) => data.payments as DetailedPayment[]);
    const payments = [...made.flatMap(({ sale }) => sale.salePayments as DetailedPayment[]), ...ofBills].filter((p) => entriesOf({ ...p }).some((e) => e.provider === provider && e.state === "confirmed"));
    const told = sumOf(payments.map((p) => p.paymentValue));
    const charges = sumOf(payments.map((p) => p.chargeValue));
    if (taken < told || taken > sumOf([told, charges])) say(`${provider}: ${taken} taken, ${told} sold, ${charges} charges`, []);
  }

  for (const { reverses, state } of tef.payments) {
    const isReturned = made.some(
      ({ returned, sale }) => returned && sale.salePayments.some((each) => `${each.paymentAuthorizationNSU}` === reverses),
    );
    if (reverses && state === "confirmed" && !isReturned) say("given back for nothing", { reverses });
  }
  const undecided = giftCards.flatMap(({ loads }) => loads.filter(({ state }) => state === "open"));
  if (undecided.length) say("neither loaded nor not", undecided);
  const sold = made.flatMap(({ sale }) => sale.fiscalItems.map(({ itemUuid }) => itemUuid?.value));
  const kept = reservations.filter(
    ({ inventoryGroupId, products }) =>
      !isStockOfOrder(backOffice, inventoryGroupId) && !products.every(({ uuid }) => sold.includes(uuid)),
  );
  if (kept.length && !process.env.NOSTOCK) say("kept back for nobody", kept);
  if ([...files.files.keys()].some((name) => name.endsWith("/closing.dat"))) say("a sale is still being closed", []);
  return wrong;
}
