/*
 * Follows two sales of one day into the store's report and on to a reprinted receipt. The report
 * is first asked for while it is empty, then again after a debit and a credit sale, so its sums
 * can come only from those two. At the end the test fetches the printed paper from the sandbox and
 * reads its text.
 */
import type { Page } from "@playwright/test";
import { button, enter, expect, fillCart, test, total } from "./fixtures";

/**
 * Opens the menu and taps the names in the given order, so each must be on show once the one
 * before it was tapped. The last tap has to close the menu, or the wait below fails.
 */
async function choose(page: Page, ...names: string[]): Promise<void> {
  await button(page, "Menu").tap();
  for (const name of names) await button(page, name).tap();
  // While the menu slides away, its buttons have the same names as those of the screen.
  await expect(page.getByRole("navigation")).toBeHidden();
}

test("what was sold today stands in the day's report, and its receipt is printed again", async ({
  page,
  world,
}) => {
  Object.assign(world.backOffice.data.settings, {
    "calderine.business.available-reports": "CONSOLIDATED_STORE_SALES;MY_SALES",
    "calderine.business.operations": "REPRINT",
    "calderine.business.reprint-options": "NSU;LAST_TERMINAL_TRANSACTIONS",
  });
  await page.goto("/");
  await enter(page, "supervisor");
  await choose(page, "Relatórios", "Consolidado Loja", "Consultar");
  await expect(page.getByText("Nenhuma informação encontrada!")).toBeVisible();
  await button(page, "OK").tap();

  // Sells a shirt for 49,90 by debit and trousers for 159,90 by credit, together the 209,80 of the
  // report. The different payments give the report a debit row that holds the shirt alone.
  for (const code of ["1001", "1002"]) {
    await choose(page, "Leitura de Produtos");
    await fillCart(page, code);
    await button(page, "Pagar").tap();
    await button(page, code === "1001" ? "Débito" : "Crédito").tap();
    await button(page, "Nova venda").tap();
    await button(page, "OK").tap();
  }

  await choose(page, "Relatórios", "Consolidado Loja", "Consultar");
  await expect(page.getByText("Total Vendas do dia 10/03/2027")).toContainText("R$ 209,80");
  await expect(page.getByRole("row", { name: "Débito" })).toContainText("R$ 49,90");
  // Below a report the total of the open sale is hidden, so that nobody mixes up the two.
  await expect(total(page)).toHaveCount(0);
  await button(page, "Ver detalhes").tap();
  await expect(page.getByRole("heading", { name: "Terminal 7" })).toBeVisible();
  await expect(page.getByRole("row", { name: "Subtotal" })).toContainText("R$ 209,80");
  await button(page, "voltar").tap();
  await expect(button(page, "Ver detalhes")).toBeVisible();

  await choose(page, "Operações", "Reimpressão de Cupom", "Últimas vendas do terminal");
  // The sales are told apart by their sums: 49,90 is the shirt's, whose line is looked for on the
  // paper.
  await page.getByRole("button", { name: "R$ 49,90" }).tap();
  await button(page, "Reimprimir Cupom").tap();
  await page.getByRole("button", { name: "Caixa 1" }).tap();
  await expect(page.getByText("Documento impresso na impressora Caixa 1")).toBeVisible();
  // This is fetched once and not retried, so it must come after the message that the document was
  // printed. Only the first paper of the list is read.
  const [paper] = await (await page.request.get("/sandbox/papers")).json();
  expect(Buffer.from(paper.content, "base64").toString()).toContain("1001 Camiseta básica");
});
