import type { Bill } from "./Bill";

const DAY = 24 * 60 * 60 * 1000;
const MOST_DAYS = 180;

/** An instalment that is overdue for longer needs somebody who allows its payment. */
export function isLongOverdue({ installmentDate }: Bill, now: Date): boolean {
  const due = installmentDate?.getTime() ?? now.getTime();
  return Math.floor((now.getTime() - due) / DAY) > MOST_DAYS;
}

/** Of each contract the oldest instalments are paid first: why this one can't be chosen, or given up, as the others are. */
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
