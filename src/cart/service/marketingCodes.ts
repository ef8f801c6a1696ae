/** Whether the list names the product's marketing code, whole ("205") or by how it begins ("101.*"). */
export function isListed(marketingCode: string | undefined, list: string[]): boolean {
  if (!marketingCode) return false;
  return list.some((entry) =>
    entry.includes("*") ? marketingCode.startsWith(entry.replace(".*", "")) : marketingCode === entry,
  );
}
