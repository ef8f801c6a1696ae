/** The data in a receipt's code. */
type ReceiptCode =
  | { kind: "receipt"; storeNumber: string; date: Date; terminal: number; nsu: number }
  /** The access key of a fiscal document. It contains only the month, not the day. */
  | { kind: "accessKey"; nsu: string; firstDay: Date; lastDay: Date };

/** Reads the code of a receipt. Nothing when it is no such code, or has a day that doesn't exist. */
export function readReceiptCode(code: string, today: Date): ReceiptCode | undefined {
  const [, year = "", month = "", document] = /^\d\d(\d\d)(\d\d)\d{19}(\d{9})\d{10}$/.exec(code) ?? [];
  if (document) {
    const century = `${today.getFullYear()}`.slice(0, 2);
    const firstDay = dayIn(`${century}${year}`, month, "01");
    if (!firstDay) return undefined;
    const lastDay = new Date(firstDay.getFullYear(), firstDay.getMonth() + 1, 0);
    return { kind: "accessKey", nsu: document, firstDay, lastDay };
  }
  const parts = /^(\d{4})(\d\d)(\d\d)(\d{4})(\d{3})(\d{7})$/.exec(code);
  if (!parts) return undefined;
  const [, storeNumber = "", day = "", ofMonth = "", ofYear = "", terminal, nsu] = parts;
  const date = dayIn(ofYear, ofMonth, day, 12);
  return date && { kind: "receipt", storeNumber, date, terminal: Number(terminal), nsu: Number(nsu) };
}

function dayIn(year: string, month: string, day: string, hour = 0): Date | undefined {
  const date = new Date(Number(year), Number(month) - 1, Number(day), hour);
  return date.getMonth() === Number(month) - 1 && date.getDate() === Number(day) ? date : undefined;
}
