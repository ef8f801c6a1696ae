import type { BillSearchResult, Processor } from "./Bill";
import type { BillSearchRequest } from "./BillingPaymentService";

const CREDIT_BOOK = String.raw`\d{17}\$\d{20}\$\d{1,2}\$\d{8}\$\d{6}\$\d\$\d{6}`;
const ARRANGEMENT = String.raw`11(\$\d{8}){3}\$\d{9}\$\d{11}`;

/** The codes that are printed on bills and cards, by their form. The first form that fits counts. */
const scanModes = {
  TVL_SCAN_MODE: /^\d{18}$/,
  CREDIT_BOOK_SCAN_MODE_TC: new RegExp(`^(${CREDIT_BOOK}\\$TC$|9636513)`),
  CREDIT_BOOK_SCAN_MODE_CD: new RegExp(`^${CREDIT_BOOK}\\$CD$`),
  ARRANGEMENT_SCAN_MODE_TC: new RegExp(`^${ARRANGEMENT}\\$TC$`),
  ARRANGEMENT_SCAN_MODE_CD: new RegExp(`^${ARRANGEMENT}\\$CD$`),
  CARD_STATEMENT_SCAN_MODE_TC: /^636513\d{34}$/,
  CARD_STATEMENT_SCAN_MODE_CD: /^999090\d{34}$/,
};

export type ScanMode = keyof typeof scanModes;

export function getScanModeFor(code: string): ScanMode | undefined {
  return (Object.keys(scanModes) as ScanMode[]).find((mode) => scanModes[mode].test(code));
}

/** The processor to which a code belongs. Undefined for a code that names a card and no bill. */
export function processorOf(mode: ScanMode): Processor | undefined {
  if (mode.endsWith("_TC")) return "TOTVSCARD";
  return mode.endsWith("_CD") ? "CONDUCTOR" : undefined;
}

/** A code that stands for one instalment. */
export interface InstalmentCode {
  /** The code of the credit contract, which may begin with zeros. */
  contractCode: string | undefined;
  installmentNumber: number;
  /** The customer's document, if the code contains it. */
  document?: string | undefined;
  /** Whether the instalment can be paid while earlier ones are open. */
  isAlone: boolean;
}

export function instalmentIn(code: string): InstalmentCode {
  const [, contractCode, number = "", , , document] = code.split("$");
  if (getScanModeFor(code)?.startsWith("ARRANGEMENT"))
    return { contractCode, installmentNumber: 1, document, isAlone: true };
  return { contractCode, installmentNumber: Number.parseInt(number, 10), isAlone: false };
}

export function getSearchRequestFrom(code: string): BillSearchRequest {
  const mode = getScanModeFor(code);
  const [first = "", contractCode, third = "", , cents] = code.split("$");
  const scanned = {
    customerIdentificationType: "CODIGO_BARRAS",
    operationCode: "VENDA_VAREJO",
  } as const;
  if (mode?.startsWith("CREDIT_BOOK")) return { ...scanned, cardNumber: first.slice(1), contractCode };
  if (!mode?.startsWith("ARRANGEMENT")) return { ...scanned, cardNumber: cardNumberIn(code) };
  const [day, month, year] = [third.slice(0, 2), third.slice(2, 4), third.slice(4)].map(Number);
  return {
    ...scanned,
    operationCode: "ACORDO",
    contractCode,
    channel: "1",
    installmentValue: Number(cents) / 100,
    installmentDate: new Date(year ?? 0, (month ?? 1) - 1, day),
  };
}

/** The card's number in the code of a card or of a card statement. */
export function cardNumberIn(code: string): string {
  return code.slice(0, 16);
}

/** Reads a card statement from its code. Conductor's codes contain all that is needed. */
export function statementIn(code: string): BillSearchResult {
  const cardNumber = cardNumberIn(code);
  const statement = {
    processorCode: "CONDUCTOR",
    debtIdentifier: cardNumber,
    purchaseCardNumber: cardNumber,
    minPaymentValue: Number(code.slice(16, 28)) / 100,
    totalValue: Number(code.slice(28, 40)) / 100,
  } as const;
  return { cardStatements: [statement] };
}
