/** The width of a letter and the height of a line, in points. */
const LETTER = 6;
const LINE = 12;
const MARGIN = 18;
/** A sheet of A4, in points. */
const SHEET = { width: 595, height: 842 };

/** Makes a PDF of these lines, in Base64: on sheets, or on one page that is as long as they are. */
export function pdfOf(lines: string[], columns: number, onSheets = false): string {
  const width = onSheets ? SHEET.width : columns * LETTER + 2 * MARGIN;
  const height = onSheets ? SHEET.height : lines.length * LINE + 2 * MARGIN;
  const linesPerPage = Math.floor((height - 2 * MARGIN) / LINE);
  const pages: string[][] = [];
  for (let line = 0; line < lines.length; line += linesPerPage)
    pages.push(lines.slice(line, line + linesPerPage));

  const start = `${(width - columns * LETTER) / 2} ${height - MARGIN}`;
  // The first three objects are fixed. After them each page has two.
  const numbers = pages.map((_, page) => 4 + 2 * page);
  return file([
    "<< /Type /Catalog /Pages 2 0 R >>",
    `<< /Type /Pages /Count ${pages.length} /Kids [${numbers.map((number) => `${number} 0 R`).join(" ")}] >>`,
    "<< /Type /Font /Subtype /Type1 /BaseFont /Courier /Encoding /WinAnsiEncoding >>",
    ...pages.flatMap((page, place) => {
      const text = `BT /F 10 Tf ${LINE} TL ${start} Td ${page.map((line) => `(${escaped(line)}) '`).join("\n")} ET`;
      return [
        `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${width} ${height}] /Resources << /Font << /F 3 0 R >> >> /Contents ${Number(numbers[place]) + 1} 0 R >>`,
        `<< /Length ${text.length} >>\nstream\n${text}\nendstream`,
      ];
    }),
  ]);
}

/** Writes the objects, and a table that tells where each of them begins. */
function file(objects: string[]): string {
  let content = "%PDF-1.4\n";
  const places = objects.map((object, index) => {
    const place = content.length;
    content += `${index + 1} 0 obj\n${object}\nendobj\n`;
    return `${String(place).padStart(10, "0")} 00000 n \n`;
  });
  const size = objects.length + 1;
  const table = `xref\n0 ${size}\n0000000000 65535 f \n${places.join("")}`;
  const end = `trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${content.length}\n%%EOF\n`;
  return btoa(content + table + end);
}

/** The font has one byte for each letter: it shows all others as "?". */
function escaped(text: string): string {
  return text.replace(/[^\x20-\xff]/g, "?").replace(/[\\()]/g, "\\$&");
}
