export type PageEntry = number | "...";

/** The pages offered for a jump: the first, the last, and those around the current one. */
export function pageList(current: number, last: number): PageEntry[] {
  if (last <= 5) return Array.from({ length: last }, (_, index) => index + 1);
  const [from, to] = current <= 2 ? [2, 3] : current >= last - 1 ? [last - 2, last - 1] : [current, current];
  const middle = from === to ? [from] : [from, to];
  return [1, ...(from > 2 ? ["..." as const] : []), ...middle, ...(to < last - 1 ? ["..." as const] : []), last];
}
