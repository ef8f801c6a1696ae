import { expect, test } from "vitest";
import { itemsOf, voucherValue } from "../exchange/exchange";
import type { Transaction, TransactionItem, TransactionPayment } from "../Transaction";
import { isReversible, linesToReturn } from "./reversals";

test("a discount on the whole sale is not paid back, whatever part of it returns first", () => {
  const line = (sequenceId: number) => ({ sequenceId, quantity: 1, unitValue: 100, totalValue: 100 });
  const [first, second, third] = [1, 2, 3].map(line) as [TransactionItem, TransactionItem, TransactionItem];
  const paid = (available: TransactionItem[], returned: TransactionItem[] = [], totalValue = 200) => {
    const sale = { totalValue, availableFiscalItems: available, returnedFiscalItems: returned };
    return linesToReturn(sale as Transaction).map((each) => each.totalValue);
  };
  expect(paid([first, second, third])).toEqual([66.67, 66.66, 66.67]);
  expect(paid([second, third], [first])).toEqual([66.66, 66.67]);
  expect(paid([first, second], [third], 300)).toEqual([100, 100]);
});

test("a discount on one product makes only this product cheaper, also when it has come back before", () => {
  const shirt = { sequenceId: 1, quantity: 1, unitValue: 100, totalValue: 100, totalExhib: 50 };
  const jeans = { sequenceId: 2, quantity: 1, unitValue: 100, totalValue: 100 };
  const paid = (availableFiscalItems: object[], returnedFiscalItems: object[] = []) =>
    linesToReturn({ totalValue: 150, availableFiscalItems, returnedFiscalItems } as Transaction).map(
      ({ totalValue }) => totalValue,
    );
  expect([paid([shirt, jeans]), paid([jeans], [shirt])]).toEqual([[50, 100], [100]]);
});

test("a link or a wallet pays back only what it can name", () => {
  const card = { id: "1", paymentMethod: "CREDIT", provider: { id: "PAGAR_ME" }, value: 10 };
  const paidBy = (payment: TransactionPayment) => isReversible({ payments: [payment] } as Transaction);
  expect([paidBy({ ...card, groupId: "7" }), paidBy(card)]).toEqual([true, false]);
  const wallet = { id: "1", paymentMethod: "QR_QUOR", value: 10 };
  expect([paidBy(wallet), paidBy({ ...wallet, id: "" })]).toEqual([true, false]);
});

test("a voucher is worth no more than was paid, and one unit of a line", () => {
  const line = { sequenceId: 1, quantity: 2, unitValue: 100, totalValue: 160 };
  const worth = (totalValue: number) =>
    voucherValue(itemsOf({ totalValue, availableFiscalItems: [line] } as Transaction));
  expect([worth(160), worth(120)]).toEqual([80, 60]);
  // Half a metre is the whole line.
  const cut = { ...line, quantity: 0.5, totalValue: 50 };
  expect(voucherValue(itemsOf({ totalValue: 50, availableFiscalItems: [cut] } as Transaction))).toBe(50);
});

test("a package of cheap pieces is worth what was paid for it, though the price of a piece is rounded", () => {
  const item = { sequenceId: 1, quantity: 100, unitValue: 0.23, totalValue: 23.31 } as TransactionItem;
  const transaction = { totalValue: 23.31, availableFiscalItems: [item] } as Transaction;
  expect(voucherValue([{ transaction, item, quantity: 50 }])).toBe(11.66);
});
