import { expect, test } from "vitest";
import { contract } from "../../sandbox/contract";
import type { BillContract } from "./Bill";
import { getScanModeFor, getSearchRequestFrom, instalmentIn, type ScanMode, statementIn } from "./billCodes";
import { ScannedInstalments } from "./ScannedInstalments";

const creditBook = (number: string, end = "TC") =>
  `16060110000000017$00000000000000004711$${number}$12345678$123456$1$123456$${end}`;
const arrangement = "11$00004722$25032027$12345678$000025050$11144477735$TC";
const statement = (start: string) => `${start}0000000033000000004806000000032040`;

test.each<[string, ScanMode | undefined]>([
  ["606011000000001700", "TVL_SCAN_MODE"],
  ["963651300000001700", "TVL_SCAN_MODE"],
  [creditBook("3"), "CREDIT_BOOK_SCAN_MODE_TC"],
  [creditBook("12", "CD"), "CREDIT_BOOK_SCAN_MODE_CD"],
  [creditBook("123", "CD"), undefined],
  ["9636513000", "CREDIT_BOOK_SCAN_MODE_TC"],
  [arrangement, "ARRANGEMENT_SCAN_MODE_TC"],
  [arrangement.replace("TC", "CD"), "ARRANGEMENT_SCAN_MODE_CD"],
  [statement("636513"), "CARD_STATEMENT_SCAN_MODE_TC"],
  [statement("999090"), "CARD_STATEMENT_SCAN_MODE_CD"],
  [statement("123456"), undefined],
  ["7891000100103", undefined],
])("%s is read as %s", (code, mode) => {
  expect(getScanModeFor(code)).toBe(mode);
});

const scanned = { customerIdentificationType: "CODIGO_BARRAS", operationCode: "VENDA_VAREJO" };
test.each<[string, object]>([
  ["606011000000001700", { ...scanned, cardNumber: "6060110000000017" }],
  [creditBook("3"), { ...scanned, cardNumber: "6060110000000017", contractCode: "00000000000000004711" }],
  ["9636513000", { ...scanned, cardNumber: "636513000", contractCode: undefined }],
  [
    arrangement,
    {
      ...scanned,
      operationCode: "ACORDO",
      contractCode: "00004722",
      channel: "1",
      installmentValue: 250.5,
      installmentDate: new Date(2027, 2, 25),
    },
  ],
  [statement("636513"), { ...scanned, cardNumber: "6365130000000033" }],
])("%s is looked for by %o", (code, request) => {
  expect(getSearchRequestFrom(code)).toEqual(request);
});

test("a statement's own code tells what is due", () => {
  expect(statementIn(statement("999090"))).toMatchObject({
    cardStatements: [{ debtIdentifier: "9990900000000033", minPaymentValue: 48.06, totalValue: 320.4 }],
  });
});

// The customer has another contract, too.
const open = [
  contract(1, { contractCode: "4700" }),
  ...[2, 3, 4].map((number) => contract(number, { contractCode: "4711" })),
];
const paid = "Pagamento já realizado!";
const earlier = "Existem prestações em aberto anteriores à prestação bipada.";
test.each<[codes: string[], outcomes: (string | undefined)[]]>([
  [["3"], [earlier]],
  [
    ["2", "3", "3"],
    [undefined, undefined, "Parcela já bipada neste cupom!"],
  ],
  [["1"], [paid]],
  // Instalment 3 stays open.
  [
    ["2", "4"],
    [undefined, earlier],
  ],
])("of a contract with 2 to 4 open, the codes %j are scanned", (numbers, outcomes) => {
  const instalments = new ScannedInstalments();
  const add = (number: string) => {
    try {
      instalments.add(instalmentIn(creditBook(number)), { contracts: open, customer: { document: "1" } });
      return undefined;
    } catch (refusal) {
      return (refusal as Error).message;
    }
  };
  expect(numbers.map(add)).toEqual(outcomes);
  const added = outcomes.filter((outcome) => !outcome).length;
  expect(instalments.totals(new Date()).total).toBe(100 * added);
});

test("what is scanned is gathered by customer; an arrangement names its own", () => {
  const instalments = new ScannedInstalments();
  const add = (code: string, document: string, found: BillContract) =>
    instalments.add(instalmentIn(code), { contracts: [found], customer: { document } });
  add(creditBook("1"), "11144477735", contract(1));
  add(creditBook("1"), "52998224725", contract(1, { contractCode: "B" }));
  add(arrangement, "", contract(1, { contractCode: "C" }));
  expect(
    instalments.answers.map(({ contracts = [], customer }) => [
      customer?.document,
      ...contracts.map(({ contractCode }) => contractCode),
    ]),
  ).toEqual([
    ["11144477735", "A", "C"],
    ["52998224725", "B"],
  ]);
});
