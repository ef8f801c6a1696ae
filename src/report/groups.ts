import { isoDay } from "../foundation/days";
import type { SaleSummary } from "./ReportService";

const inOrder = new Intl.Collator("pt-BR", { numeric: true });

/** Groups the lines by the value of this field, sorted by that value. */
export function groupsBy(lines: SaleSummary[], field: keyof SaleSummary): SaleSummary[][] {
  const groups = [...groupsOf(lines, field)];
  return groups.sort(([one], [other]) => inOrder.compare(one, other)).map(([, group]) => group);
}

/** Each card brand with its lines. The brands are in the order in which they first appear. */
export function brandsIn(lines: SaleSummary[]): [brand: string, lines: SaleSummary[]][] {
  return [...groupsOf(lines, "paymentAuthorizerBrandName")];
}

export function hasPaymentAuthorizerBrandName({ paymentAuthorizerBrandName }: SaleSummary): boolean {
  return Boolean(paymentAuthorizerBrandName?.trim());
}

export function sumValues(lines: SaleSummary[]): number {
  return lines.reduce((sum, { paymentValue }) => sum + Number(paymentValue), 0);
}

/** Adds up the sales, without other movements of money. */
export function sumSaleValues(lines: SaleSummary[]): number {
  return sumValues(lines.filter(({ sale }) => sale));
}

function groupsOf(lines: SaleSummary[], field: keyof SaleSummary): Map<string, SaleSummary[]> {
  const groups = new Map<string, SaleSummary[]>();
  for (const line of lines) {
    // A date with a time counts as the day that it is in local time.
    const value = field === "date" ? isoDay(line.date) : `${line[field] ?? ""}`.trim();
    const group = groups.get(value);
    if (group) group.push(line);
    else groups.set(value, [line]);
  }
  return groups;
}
