import type { SaleInfo } from "../../src/catalog/SaleInfo";
import { transactionType } from "../../src/eft/transactionType";
import { MathUtils } from "../../src/foundation/MathUtils";
import { formatMoney } from "../../src/foundation/money";
import type { Instalment } from "../../src/payment/PaymentPlan";
import type { DetailedPayment, SalePayment } from "../../src/payment/SalePayment";
import { namesOf } from "../../src/postsale/returns/reversals";
import type { BackOffice } from "../backOffice/BackOffice";
import type { BookEntry } from "../backOffice/Books";
import type { BillPayment } from "../backOffice/bills";
import { isStockOfOrder } from "../backOffice/orders";
import { unitsOf } from "../backOffice/resources/donations";
import type { SoldSale } from "../backOffice/sales";
import type { Data } from "../backOffice/seed";
import { transactionOf } from "../backOffice/transactions";
import type { World } from "../world";

/** Orders tell no type. */
type DealPayment = Partial<DetailedPayment> & Pick<SalePayment, "paymentValue">;

/** Something that customers have paid for. */
interface Deal {
  name: string;
  payments: DealPayment[];
  isReturned?: boolean;
  /** The names of the deal's payments, by which the device remembers refunds. */
  names?: string[];
  /** Nobody gets its goods before its link is paid. */
  isOpen?: boolean;
}

/** By provider: its payments, by type or method, and the field that tells which one it is. */
const records: Record<string, [kind: RegExp, sign: string]> = {
  card: [/TEF|wallet|CREDIT|DEBIT|CONDUCTOR|SITEF_QR|VAK_PAY/i, "paymentAuthorizationNSU"],
  cashback: [/cashback/, "number"],
  covenant: [/covenant/i, "paymentAuthorizationNSU"],
  "e-wallet": [/wallet|QR_QUOR/i, "paymentId"],
  giftcard: [/gift_?card/i, "paymentAuthorizationNSU"],
  privatelabel: [/privatelabel|TOTVSCARD|LEGACY|EMPLOYEEE/i, "paymentAuthorizationNSU"],
  storecredit: [/installment_?plan/i, "contractNumber"],
  TAVO: [/insurance/, "number"],
  voucher: [/voucher/i, "cardNumber"],
};
/** Nobody tells their providers whether they count: their sale does, when it is made. */
const untold = ["storecredit", "TAVO"];

/**
 * What is wrong, in words, when the books of all providers are laid beside sales, bills, orders and stock. Everything has
 * had its time, and the next sale is still empty. `told`: all that the operator has read.
 */
export async function disagreements(
  { app, backOffice, files, tef }: World,
  told: string[],
): Promise<string[]> {
  const { data } = backOffice;
  const wrong: string[] = [];
  const say = (what: string, about: unknown[]) => {
    if (about.length) wrong.push(`${what}: ${JSON.stringify(about)}`);
  };

  const named = data.sales.map(({ date, nsu }) => `${date.toDateString()} ${nsu}`);
  say(
    "two sales have one number",
    named.filter((name, place) => named.indexOf(name) < place),
  );

  // What the card reader loads onto phones, or tells the processor of a card statement, is no payment.
  const { MOBILE_RECHARGE, PELLOR_BILLING_PAYMENT } = transactionType;
  const words = tef.payments.filter(({ type }) =>
    [`${MOBILE_RECHARGE}`, `${PELLOR_BILLING_PAYMENT}`].includes(type),
  );
  const isPayment = ({ id, provider, value }: BookEntry) =>
    value > 0 && !(provider === "card" && words.some(({ number }) => number === id));
  const tradeIns = data.vouchers.filter(({ device }) => device).flatMap(({ payments }) => payments);
  const deals = dealsOf(backOffice, told);
  const taken = new Set(deals.flatMap(({ payments }) => payments.flatMap((each) => entriesOf(data, each))));
  // The stand-in doesn't pay back what a cancelled order had received.
  const left = data.orders
    .filter(({ status }) => status === "CANCELED")
    .flatMap(({ orderPayments = [] }) => orderPayments.flatMap((each) => entriesOf(data, { ...each })));
  const entries = data.books.entries.filter(
    (entry) => isPayment(entry) && (taken.has(entry) || !left.includes(entry)),
  );
  // The integrated terminal keeps what it has charged, though it may not have heard that the sale was made.
  const counts = (entry: BookEntry) =>
    entry.state === "confirmed" ||
    (entry.state === "open" && entry.provider === "card" && app.configService.device.lio && taken.has(entry));
  const open = entries.filter(
    (entry) =>
      entry.state === "open" &&
      !counts(entry) &&
      !untold.includes(entry.provider) &&
      !tradeIns.includes(entry),
  );
  // The operator must have read one notice for each payment of this value.
  const isTold = ({ value }: BookEntry, place: number) => {
    const same = open.slice(0, place + 1).filter((entry) => entry.value === value);
    const notice = `de ${formatMoney(value).replace(/\s/, " ")} interrompido`;
    return told.filter((text) => text.includes(notice)).length >= same.length;
  };
  say(
    "nobody knows what becomes of",
    open.filter((entry, place) => !isTold(entry, place)),
  );

  say(
    'no row in "records", sandbox/day/disagreements.ts, tells which payments these are',
    entries.filter(({ provider }) => provider !== "paymentlink" && !records[provider]),
  );
  say(
    "taken for nothing",
    entries.filter((entry) => counts(entry) && !taken.has(entry)),
  );
  // One voucher pays for several.
  const uses = deals.flatMap(({ payments }) => [
    ...new Set(payments.flatMap((each) => entriesOf(data, each))),
  ]);
  say(
    "taken for two things",
    uses.filter((entry, place) => entry.provider !== "voucher" && uses.indexOf(entry) < place),
  );
  for (const { isOpen, isReturned, name, names = [], payments } of deals)
    for (const payment of payments) {
      const its = entriesOf(data, payment).filter((entry) => !tradeIns.includes(entry));
      if (!its.length || isOpen || isReturned || its.some(counts)) continue;
      // Until the goods are back the device remembers what its customer has got.
      if (!(await app.givenBack.knows(names))) say(`${name} without its money`, its);
    }
  const payments = deals.flatMap((deal) => deal.payments);
  for (const provider of Object.keys(records)) {
    const isTaken = (entry: BookEntry) => entry.provider === provider && counts(entry);
    const sum = sumOf(entries.filter(isTaken).map(({ value }) => value));
    const [least, most] = amountsOf(payments.filter((each) => entriesOf(data, each).some(isTaken)));
    if (!/cashback|TAVO/.test(provider) && (sum < least || sum > most)) say(`${provider} took`, [sum, least]);
  }

  const made = data.sales.filter(({ state }) => state === "confirmed");
  const areCharged = data.settings["calderine.business.apply-charges-on-payment-value"] === true;
  for (const { nsu, orders, sale } of made) {
    const [least, most] = amountsOf(sale.salePayments);
    const charges = areCharged ? most - least : 0;
    const due = sumOf([sale.totalValue, charges]);
    if (least > due || most < due) say(`sale ${nsu} of ${due}`, [least]);
    say(
      "paid twice",
      orders.filter((order) => made.some((other) => other.nsu !== nsu && other.orders.includes(order))),
    );
  }
  say(
    "given back for nothing",
    tef.payments.filter(
      ({ reverses, state }) =>
        reverses &&
        state === "confirmed" &&
        !deals.some(
          ({ isReturned, payments }) =>
            isReturned && payments.some((each) => `${each.paymentAuthorizationNSU}` === reverses),
        ),
    ),
  );
  const credits = [
    ...data.phoneCredits.map(({ amount }) => amount),
    ...tef.payments
      .filter(({ state, type }) => type === `${MOBILE_RECHARGE}` && state === "confirmed")
      .map(({ cents }) => cents / 100),
  ];
  const recharges = made.flatMap(({ sale }) =>
    sale.serviceItems.filter(({ operationType }) => operationType === "MOBILE_RECHARGE"),
  );
  for (const { value } of recharges) {
    const place = credits.indexOf(value);
    if (place < 0) say("paid, and not on the phone", [value]);
    else credits.splice(place, 1);
  }
  // Nobody can take back what the back office has loaded: the operator has to know of it.
  if (credits.length > told.filter((text) => text.includes("telefone já recebeu")).length)
    say("on a phone that nobody has paid for", credits);
  say(
    "neither loaded nor not",
    data.giftCards.flatMap(({ loads }) => loads.filter(({ state }) => state === "open")),
  );
  const sold = made.flatMap(({ sale }) => sale.fiscalItems.map(({ itemUuid }) => itemUuid?.value));
  say(
    "kept back for nobody",
    data.reservations.filter(
      (reservation) =>
        !isStockOfOrder(backOffice, reservation) &&
        !reservation.products.every(({ uuid }) => sold.includes(uuid)),
    ),
  );
  const isKept = ({ inventory, itemUuid }: Pick<SaleInfo, "inventory" | "itemUuid">) =>
    data.reservations.some(
      ({ inventoryGroupId, products }) =>
        inventoryGroupId === inventory?.groupId && products.some(({ uuid }) => uuid === itemUuid?.value),
    );
  say(
    "sold, and given back to the stock",
    made.flatMap(({ returned = {}, sale }) =>
      sale.fiscalItems.filter(
        (line, place) => line.inventory && !isKept(line) && !returned[line.sequenceId ?? place + 1],
      ),
    ),
  );
  const given = unitsOf(data.donations);
  say(
    "sold and given away",
    sold.filter((unit) => unit && given.includes(unit)),
  );
  const fromValue = Number(data.settings["calderine.business.parking-sale-value"]);
  const earnsParking = ({ nsu, sale }: SoldSale) => sale.totalValue >= fromValue && nsu;
  say(
    "parked for nothing",
    data.parkingTickets.filter(({ saleNsu }) => saleNsu && !made.map(earnsParking).includes(saleNsu)),
  );
  say(
    "still being closed",
    [...files.files.keys()].filter((name) => name.endsWith("/closing.dat")),
  );
  return wrong;
}

function dealsOf(office: BackOffice, told: string[]): Deal[] {
  const { billPayments, orders, sales } = office.data;
  const made = sales.filter(({ state }) => state === "confirmed");
  // The money stays, too, when nobody knows whether the bills are settled.
  const isInDoubt = ({ data }: BillPayment) =>
    told.some((text) => text.includes(`A operação ${data.transactionKey.nsu} não foi confirmada`));
  const bills = billPayments.filter((paid) => paid.state === "confirmed" || isInDoubt(paid));
  // Made of a sale that was paid in part, or by a link. What a sale has paid counts there.
  const isPaidOtherwise = (number: unknown) => made.some((sold) => sold.orders.includes(`${number}`));
  const open = orders.filter(
    ({ orderNumber, status }) => status !== "CANCELED" && !isPaidOtherwise(orderNumber),
  );
  return [
    ...made.map((sold) => ({
      name: `sale ${sold.nsu}`,
      names: namesOf(transactionOf(office, sold)),
      payments: [
        ...sold.sale.salePayments.map((payment) => ({ ...payment })),
        { type: "cashback", paymentValue: 0, number: sold.sale.usedCashback?.saleId },
        { type: "insurance", paymentValue: 0, number: sold.sale.insuranceData.authorizationNumber },
      ],
      isReturned: sold.returned !== undefined,
    })),
    ...bills.map(({ data }) => ({
      name: `bills ${data.transactionKey.nsu}`,
      payments: data.payments,
    })),
    ...open.map(({ orderNumber, orderPayments = [], status }) => ({
      name: `order ${orderNumber}`,
      isOpen: status === "PAYMENT",
      payments: orderPayments.map((payment) => ({ ...payment })),
    })),
  ];
}

/** Those in the books that this may be: a voucher is spent in parts, and an attempt may come again. */
export function entriesOf({ books, vouchers }: Data, payment: DealPayment): BookEntry[] {
  const kind = payment.type ?? payment.paymentCodeMethod ?? "";
  return books.entries.filter((entry, place) => {
    const { id, provider } = entry;
    if (provider === "paymentlink") {
      const isLink = /LINK/.test(kind) && `${payment.paymentAuthorizationNSU}` === id;
      return isLink || `${payment.paymentGroupId}` === id;
    }
    const [isKind, sign = ""] = records[provider] ?? [];
    // The integrated terminal gives all cards the number of their sale.
    if (provider === "card" && payment.paymentAuthorizerNSU)
      return isKind?.test(kind) && `${payment.paymentAuthorizerNSU}` === `9${id}`;
    const voucher = vouchers.find(({ payments }) => payments.includes(entry));
    const names = [id.replace(/\+*$/, ""), voucher?.number, `P${voucher?.number}`];
    // Some are told by their place in the books. Wallets have other numbers.
    if (provider !== "e-wallet") names.push(`${place + 1}`);
    return isKind?.test(kind) && names.includes(`${payment[sign]}`);
  });
}

/** Some payments tell their charges as a part of their value. An insurance is in the instalments alone. */
function amountsOf(
  payments: Pick<SalePayment, "paymentValue" | "chargeValue" | "installments">[],
): [least: number, most: number] {
  const least = sumOf(payments.map(({ paymentValue }) => paymentValue));
  const instalments = payments.flatMap(({ installments }) => installments ?? []) as Partial<Instalment>[];
  const charges = payments.map(({ chargeValue }) => chargeValue);
  return [least, sumOf([least, ...charges, ...instalments.map(({ insuranceValue }) => insuranceValue)])];
}

function sumOf(values: unknown[]): number {
  return MathUtils.round(values.reduce<number>((sum, value) => sum + Number(value ?? 0), 0));
}
