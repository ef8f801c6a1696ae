import type { BillContract } from "../src/billing/Bill";

/** A bill for an instalment of 100 reais, due today in the tests' world. */
export function contract(installmentNumber: number, fields: Partial<BillContract> = {}): BillContract {
  const { contractCode = "A" } = fields;
  return {
    debtIdentifier: `${contractCode}-${installmentNumber}`,
    contractCode,
    installmentNumber,
    contractInstallmentsNumber: 3,
    installmentDate: "2027-03-10",
    installmentValue: 100,
    productType: "V",
    discountValue: 0,
    processorCode: "TOTVSCARD",
    purchaseCardNumber: "1",
    ...fields,
  };
}
