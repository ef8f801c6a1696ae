import type { Bill } from "./Bill";

const DAY = 24 * 60 * 60 * 1000;
const MOST_DAYS = 180;

/** Whether an instalment is overdue for so long that a supervisor must allow its payment. */
export function isLongOverdue({ installmentDate }: Bill, now: Date): boolean {
  const due = installmentDate?.getTime() ?? now.getTime();
  return Math.floor((now.getTime() - due) / DAY) > MOST_DAYS;
}

/** Why an instalment can't be chosen or given up now. The oldest instalments of each contract have to be paid first. */
export function obstacleTo(tapped: Bill, bills: Bill[]): string | undefined {
  const day = Number(tapped.installmentDate);
  const inTheWay = bills.find(({ contractCode, installmentDate, installmentNumber, selected }) => {
    if (contractCode !== tapped.contractCode || installmentNumber === tapped.installmentNumber) return false;
    return selected ? Number(installmentDate) > day : Number(installmentDate) < day;
  });
  if (!inTheWay) return undefined;
  const reason = tapped.selected
    ? "Há seleção de prestações posteriores à prestação selecionada."
    : "Existem prestações em aberto anteriores à prestação selecionada.";
  const { contractInstallmentsNumber, installmentNumber } = inTheWay;
  return `${reason} (${installmentNumber}/${contractInstallmentsNumber ?? installmentNumber})`;
}
