import { type BillContract, type BillSearchResult, type BillTotals, billOfContract, totalsOf } from "./Bill";
import type { InstalmentCode } from "./billCodes";

/** Instalments that were scanned one by one, to be paid together. */
export class ScannedInstalments {
  /** One entry for each customer, with only those of his instalments that were scanned. */
  readonly answers: BillSearchResult[] = [];

  get contracts(): BillContract[] {
    return this.answers.flatMap(({ contracts }) => contracts ?? []);
  }

  totals(now: Date): BillTotals {
    return totalsOf(this.contracts.map((contract) => billOfContract(contract, now)));
  }

  /**
   * Adds the instalment of a code. `open` are the bills that were found for it: those of its contract, or all that the
   * customer has. Fails with the reason why the instalment can't be paid.
   */
  add(code: InstalmentCode, { contracts: open = [], customer: found }: BillSearchResult): void {
    const ofContract = open.filter(({ contractCode }) => isSame(contractCode, code.contractCode));
    const contracts = ofContract.length ? ofContract : open;
    const customer = code.document ? { ...found, document: code.document } : found;
    const { installmentNumber: number, isAlone } = code;
    const instalment = contracts.find((each) => Number(each.installmentNumber) === number);
    if (!instalment) throw new Error("Pagamento já realizado!");
    const earlier = contracts.filter((each) => Number(each.installmentNumber) < number);
    if (!isAlone && !earlier.every((each) => this.has(each)))
      throw new Error("Existem prestações em aberto anteriores à prestação bipada.");
    if (this.has(instalment)) throw new Error("Parcela já bipada neste cupom!");
    const known = this.answers.find((each) => each.customer?.document === customer?.document);
    if (known) known.contracts = [...(known.contracts ?? []), instalment];
    else this.answers.push({ ...(customer && { customer }), contracts: [instalment] });
  }

  private has({ debtIdentifier }: BillContract): boolean {
    return this.contracts.some((each) => each.debtIdentifier === debtIdentifier);
  }
}

/** Whether two codes name the same contract. Only some of them are filled up with zeros. */
function isSame(one: string, other: string | undefined): boolean {
  const [first, second] = [one, other].map((code) => `${code}`.replace(/^0+/, ""));
  return first === second;
}
