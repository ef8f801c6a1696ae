type PageEntry = number | "...";

/** The pages that can be chosen: the first, the last, and some around the current one. */
export function pageList(current: number, last: number): PageEntry[] {
  if (last <= 5) return Array.from({ length: last }, (_, index) => index + 1);
  const middle = current <= 2 ? [2, 3] : current >= last - 1 ? [last - 2, last - 1] : [current];
  const pages: PageEntry[] = [1];
  if (!middle.includes(2)) pages.push("...");
  pages.push(...middle);
  if (!middle.includes(last - 1)) pages.push("...");
  return [...pages, last];
}
