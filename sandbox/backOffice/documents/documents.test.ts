import { getDocument } from "pdfjs-dist/legacy/build/pdf.mjs";
import { expect, test } from "vitest";
import { saleToClose } from "../../../src/fiscal/closing/sale";
import type { SalesIntegrationRequest } from "../../../src/fiscal/NFCeService";
import { fromBase64 } from "../../../src/platform/base64";
import { product, receive, signedIn } from "../../sale";

/** The lines on the pages of a PDF, without those that go beyond the edges. */
async function linesOf(pdf: string): Promise<string[]> {
  const file = await getDocument({ data: fromBase64(pdf), verbosity: 0 }).promise;
  const lines: string[] = [];
  for (let number = 1; number <= file.numPages; number++) {
    const page = await file.getPage(number);
    const [, , right = 0, top = 0] = page.view;
    for (const item of (await page.getTextContent()).items) {
      if (!("str" in item)) continue;
      const [, , , height, x, y] = item.transform;
      if (x >= 0 && x + item.width <= right && y >= 0 && y + height <= top) lines.push(item.str);
    }
  }
  return lines;
}

test("a sale of 70 lines comes out whole on every paper", async () => {
  const { app } = await signedIn();
  for (let code = 1001; code <= 1070; code++) {
    const productDescription = `Conjunto (2 peças) de algodão com bordado ${"e aplicação ".repeat(code % 5)}`;
    app.cartService.addItem(product({ productCode: `${code}`, productDescription, unitValue: 1234.5 }));
  }
  receive(app, 86415);
  const { sale } = saleToClose(app);
  const request = { sale, params: { exchangeReceiptQuantity: 2 } } as SalesIntegrationRequest;
  const { nfceResponse, printData = [] } = await app.nfceService.auth(request);

  const [narrow, wide, sheets] = printData.map(({ base64PrintData }) => base64PrintData);
  const textOf = (roll = "") => Buffer.from(roll, "base64").toString().trimEnd().split("\n");
  const papers: [columns: number, lines: string[]][] = [
    [42, textOf(narrow)],
    [56, textOf(wide)],
    [80, await linesOf(sheets ?? "")],
    [42, await linesOf(nfceResponse?.danfe ?? "")],
  ];
  for (const [columns, lines] of papers) {
    expect(Math.max(...lines.map((line) => line.length))).toBeLessThanOrEqual(columns);
    const codes = lines.flatMap((line) => /^(10\d\d) Conjunto/.exec(line)?.[1] ?? []);
    expect(codes).toEqual(Array.from({ length: 70 }, (_, place) => `${1001 + place}`));
    expect(lines.filter((line) => line.endsWith(" 1.234,50"))).toHaveLength(70);
    expect(lines.at(-1)).toContain("Operador 1001");
  }
  const titles = new Set(printData.map(({ documentTitle }) => documentTitle));
  expect([...titles]).toEqual(["DANFE NFC-e", "Cupom de troca 1", "Cupom de troca 2"]);
});
