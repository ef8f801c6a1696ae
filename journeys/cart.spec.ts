import type { Page } from "@playwright/test";
import { expect, signIn, test } from "./fixtures";

const MULTIPLIED = { "calderine.business.item-multiplication-enabled": true };

/** Signs in, finds these products by their codes, and opens the cart. */
async function openCart(page: Page, ...codes: string[]): Promise<void> {
  await signIn(page);
  for (const code of codes) {
    await page.getByLabel("Código").fill(code);
    await page.keyboard.press("Enter");
    await page.getByRole("button", { name: "Adicionar ao carrinho" }).tap();
  }
  await page.getByRole("button", { name: "Carrinho", exact: true }).tap();
}

const total = (page: Page) => page.getByRole("contentinfo").filter({ hasText: "Total" });

test("quantities are changed, a product goes, and the rest goes to its payment", async ({ page, world }) => {
  Object.assign(world.backOffice.data.settings, MULTIPLIED);
  await openCart(page, "1001", "1002");
  const more = page.getByRole("button", { name: "Mais Camiseta básica" });
  for (let taps = 0; taps < 4; taps++) await more.tap();
  await expect(page.getByLabel("Quantidade de Camiseta básica")).toHaveValue("5");
  await expect(total(page)).toContainText("R$ 409,40");

  const quantity = page.getByLabel("Quantidade de Calça jeans");
  await quantity.tap();
  await page.keyboard.type("12");
  await expect(total(page)).toContainText("R$ 2.168,30");
  await page.keyboard.press("Enter");
  await expect(page.getByRole("button", { name: "Pagar" })).toBeDisabled();
  await page.clock.runFor(800);

  await page.getByRole("button", { name: "Opções de Camiseta básica" }).tap();
  await page.getByRole("button", { name: "Remover" }).first().tap();
  await page.getByRole("button", { name: "Sim" }).tap();
  await expect(page.getByRole("heading", { name: "Camiseta básica" })).toBeHidden();
  await expect(total(page)).toContainText("R$ 1.918,80");
  await page.getByRole("button", { name: "Pagar" }).tap();
  await expect(page.getByText("Esta tela ainda não está disponível.")).toBeVisible();
});

test("a quantity that cannot be is told and mended", async ({ page, world }) => {
  Object.assign(world.backOffice.data.settings, MULTIPLIED);
  await openCart(page, "1001");
  await page.getByLabel("Quantidade de Camiseta básica").fill("10000");
  await page.keyboard.press("Enter");
  await page.clock.runFor(800);
  await page
    .getByRole("dialog")
    .filter({ hasText: "entre 1 e 9999" })
    .getByRole("button", { name: "OK" })
    .tap();
  await expect(page.getByLabel("Quantidade de Camiseta básica")).toHaveValue("1");
  await expect(total(page)).toContainText("R$ 49,90");
});

test("a cart that is cleared says what to do next", async ({ page }) => {
  await openCart(page, "1001");
  await page.getByRole("button", { name: "Limpar Carrinho" }).tap();
  await page.getByRole("button", { name: "OK" }).tap();
  await expect(page.getByRole("heading", { name: "Consulta de Produtos" })).toBeVisible();
  await page.getByRole("button", { name: "Carrinho", exact: true }).tap();
  await expect(page.getByText("O carrinho está vazio!")).toBeVisible();
  await expect(page.getByRole("button", { name: "Pagar" })).toBeDisabled();
  await page.getByRole("button", { name: "Adicionar produtos" }).tap();
  await expect(page.getByRole("heading", { name: "Consulta de Produtos" })).toBeVisible();
});
