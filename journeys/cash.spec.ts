import type { Page } from "@playwright/test";
import { expect, openCart, signIn, test, total } from "./fixtures";

const tap = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).tap();

async function openFinancial(page: Page, entry: string): Promise<void> {
  await tap(page, "Menu");
  await tap(page, "Financeiro");
  await tap(page, entry);
}

test("cash is put into the drawer under a supervisor's name, and its receipt printed", async ({ page }) => {
  await signIn(page);
  await openFinancial(page, "Suprimentos");
  const confirm = page.getByRole("button", { name: "Confirmar e Imprimir Comprovante" });
  await expect(confirm).toBeDisabled();
  await expect(page.getByLabel("Valor do suprimento")).toBeFocused();
  await page.keyboard.type("15000");
  await confirm.tap();
  await page.getByLabel("Usuário").fill("supervisor");
  await page.getByLabel("Senha").fill("1234");
  await tap(page, "Autorizar");
  await expect(page.getByText("Suprimento não confirmado não será efetuado .")).toBeVisible();
  await tap(page, "OK");
  await expect(page.getByRole("img", { name: "Documento" })).toBeVisible();
  await tap(page, "Imprimir");
  await tap(page, "Impressora do aparelho - Interna");
  await tap(page, "Sair");
  await expect(page.getByRole("button", { name: "Informar Manualmente" })).toBeVisible();
});

test("a supervisor sees what a cash sale left in the drawer, without its change", async ({ page }) => {
  await openCart(page, "1001");
  await tap(page, "Pagar");
  await page.getByLabel("A pagar").tap();
  await page.keyboard.type("10000");
  await tap(page, "Dinheiro");
  await tap(page, "Nova venda");
  await tap(page, "OK");
  await expect(total(page)).toContainText(/Total\s*R\$\s0,00/);
  await openFinancial(page, "Saldo");
  await page.getByLabel("Login").fill("supervisor");
  await page.getByLabel("Senha").fill("1234");
  await tap(page, "Confirmar");
  // Before this sale both terminals had R$ 432,40 together.
  await expect(page.getByRole("listitem").filter({ hasText: "Olívia Operadora" })).toContainText("482,30");
});
