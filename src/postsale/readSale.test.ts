import { expect, test } from "vitest";
import { readSale } from "./readSale";
import type { Transaction } from "./Transaction";

const sale = (fields: object, line: object = {}) =>
  readSale({
    availableFiscalItems: [{ sequenceId: 1, unitValue: "10.50", quantity: 2, ...line }],
    payments: [{ id: "1", paymentMethod: "CREDIT", value: "21.5" }],
    ...fields,
  } as unknown as Transaction);

test("money is given back by numbers, though the sale came with texts, or not whole", () => {
  expect(sale({ totalValue: "21.00", returnedFiscalItems: null })).toMatchObject({
    totalValue: 21,
    availableFiscalItems: [{ unitValue: 10.5, totalValue: 21 }],
    payments: [{ value: 21.5 }],
  });
  expect([sale({}).totalValue, sale({}, { totalExhib: "18.00" }).totalValue]).toEqual([21, 18]);
  expect(() => sale({ totalValue: "21,00" })).toThrow("valor inválido");
  expect(() => sale({}, { totalValue: -1 })).toThrow("valor inválido");
});
