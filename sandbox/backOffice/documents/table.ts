/** Rows as every spreadsheet opens them. */
export function table(rows: (string | number)[][]): string {
  const cell = (value: string | number) =>
    typeof value === "number"
      ? value.toLocaleString("pt-BR", { useGrouping: false })
      : `"${value.replace(/"/g, '""')}"`;
  // The mark at the beginning says how accents are written.
  return `\uFEFF${rows.map((row) => row.map(cell).join(";")).join("\r\n")}\r\n`;
}
