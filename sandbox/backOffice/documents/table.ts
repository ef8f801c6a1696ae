/** Rows in a form that every spreadsheet opens. */
export function table(rows: (string | number)[][]): string {
  const cell = (value: string | number) =>
    typeof value === "number"
      ? value.toLocaleString("pt-BR", { useGrouping: false })
      : `"${value.replace(/"/g, '""')}"`;
  // The mark at the beginning tells the spreadsheet that the text is UTF-8.
  return `\uFEFF${rows.map((row) => row.map(cell).join(";")).join("\r\n")}\r\n`;
}
