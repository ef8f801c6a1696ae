import type { CartCustomer } from "../customer/CartCustomer";
import { dateIn } from "../foundation/days";
import { MathUtils } from "../foundation/MathUtils";
import { amountIn } from "../foundation/values";

/** Who keeps the bills, behind the back office. */
export type Processor = "TOTVSCARD" | "CONDUCTOR";
export type BillFilter = "CREDIT_BOOK" | "CARD_STATEMENT";

const chargeParts = [
  "arrearsInterestValue",
  "insuranceArrearsInterestValue",
  "arrearsPenaltyValue",
  "iofValue",
  "remunerationInterestValue",
] as const;

type Charges = { [Part in (typeof chargeParts)[number]]?: number };

/** An open instalment of a credit book, a loan, an insurance or an arrangement. Amounts are reais. */
export interface BillContract extends Charges {
  /** The instalment's own key at the back office. */
  debtIdentifier: string;
  contractCode: string;
  installmentNumber: number;
  contractInstallmentsNumber?: number;
  installmentDate: string;
  installmentValue: number;
  productType: string;
  insuranceValue?: number;
  discountValue: number;
  processorCode: Processor;
  /** The holder's, or that of somebody who buys on his account. */
  purchaseCardNumber: string;
}

export interface CardStatement {
  debtIdentifier: string;
  totalValue: number;
  minPaymentValue: number;
  dueDate?: string;
  processorCode: Processor;
  purchaseCardNumber: string;
}

/** The holder of the card, with his limit and what is left of it. */
export interface BillCustomer extends CartCustomer {
  totalCreditValue?: number;
  availableCreditValue?: number;
}

export interface BillSearchResult {
  customer?: BillCustomer;
  contracts?: BillContract[];
  cardStatements?: CardStatement[];
}

/** Something to pay: an instalment, or what the customer pays of a card statement. */
export interface Bill extends Charges {
  type: "LOAN" | "INSURANCE" | "ARRANGEMENT" | "CONTRACT" | "CARD_STATEMENT";
  installmentCode: string;
  installmentValue: number;
  installmentNumber?: number;
  contractInstallmentsNumber?: number | undefined;
  contractCode?: string;
  productType?: string;
  installmentDate?: Date | undefined;
  insuranceValue?: number | undefined;
  chargeTotalValue: number;
  /** Before somebody lowered them. */
  chargeInitialTotalValue?: number;
  discountValue: number;
  processorCode: Processor;
  purchaseCardNumber: string;
  minPaymentValue?: number;
  /** Was due before today. */
  arreared?: boolean;
  selected?: boolean;
  /** By which the processor knows that the statement is paid. */
  cardStatementTEFPaymentData?: object;
}

/** What is paid for one customer. */
export interface BillGroup {
  customer: BillCustomer | undefined;
  items: Bill[];
}

/** What the screens of a bill payment hand on. */
export interface BillSearchData {
  /** After instalments were scanned there is one for each customer. */
  data: BillSearchResult[];
  /** Who pays, as far as he is known. */
  customerIdentification: CartCustomer;
  processorFilter?: Processor | undefined;
  typeFilter?: BillFilter;
  readInputType: "TYPED" | "BARCODE" | "CHIP" | "READ_CARD";
}

const types: Record<string, Bill["type"]> = {
  E: "LOAN",
  EP: "LOAN",
  "EP/SR": "LOAN",
  SR: "LOAN",
  T: "INSURANCE",
  SPR: "INSURANCE",
  SVB: "INSURANCE",
  AC: "ARRANGEMENT",
};

export function billOfContract(contract: BillContract, now: Date): Bill {
  const { debtIdentifier, installmentDate, ...copied } = contract;
  const charges = MathUtils.round(
    chargeParts.reduce((sum, part) => sum + (amountIn(contract[part]) ?? 0), 0),
  );
  const due = dayIn(installmentDate);
  return {
    ...copied,
    type: types[contract.productType] ?? "CONTRACT",
    installmentCode: debtIdentifier,
    installmentDate: due,
    discountValue: amountIn(contract.discountValue) ?? 0,
    iofValue: amountIn(contract.iofValue) ?? 0,
    chargeTotalValue: charges,
    chargeInitialTotalValue: charges,
    arreared: due !== undefined && due < midnight(now),
  };
}

/** Of a statement the customer pays as much as he likes. */
export function billOfStatement(statement: CardStatement, installmentValue: number): Bill {
  return {
    type: "CARD_STATEMENT",
    installmentCode: statement.debtIdentifier,
    installmentValue,
    installmentDate: dayIn(statement.dueDate),
    chargeTotalValue: 0,
    discountValue: 0,
    minPaymentValue: statement.minPaymentValue,
    processorCode: statement.processorCode,
    purchaseCardNumber: statement.purchaseCardNumber,
  };
}

/** What bills come to, in reais. */
export interface BillTotals {
  values: number;
  discounts: number;
  charges: number;
  total: number;
}

export function totalsOf(bills: Bill[]): BillTotals {
  const sumOf = (field: "installmentValue" | "discountValue" | "chargeTotalValue") =>
    bills.reduce((sum, bill) => MathUtils.add(sum, bill[field]), 0);
  const values = sumOf("installmentValue");
  const discounts = sumOf("discountValue");
  const charges = sumOf("chargeTotalValue");
  return { values, discounts, charges, total: MathUtils.round(values - discounts + charges) };
}

/** The oldest first; before them those without a day. */
export function byDueDay(bills: Bill[]): Bill[] {
  const dueOf = ({ installmentDate }: Bill) => installmentDate?.getTime() ?? 0;
  return [...bills].sort((a, b) => dueOf(a) - dueOf(b));
}

/** A bill may have none, or one that is no day. */
function dayIn(date: string | undefined): Date | undefined {
  const day = date ? midnight(dateIn(date)) : undefined;
  return day && Number.isNaN(day.getTime()) ? undefined : day;
}

function midnight(time: Date): Date {
  return new Date(time.getFullYear(), time.getMonth(), time.getDate());
}
