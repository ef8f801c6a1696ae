import type { Page } from "@playwright/test";
import { disturb } from "../sandbox/steer";
import { books, button, expect, signIn, test, total } from "./fixtures";

test.beforeEach(({ world }) => {
  world.backOffice.data.settings["calderine.business.operations"] = "BILLING_PAYMENT";
});

/** Signs in, and opens the screen that offers the ways to find bills. */
async function openBills(page: Page): Promise<void> {
  await signIn(page);
  await button(page, "Menu").tap();
  await button(page, "Operações").tap();
  await button(page, "Pagamentos").tap();
}

/** Chooses debit, and the only event and plan that the store has for it. */
async function payByDebit(page: Page): Promise<void> {
  await button(page, "Débito").tap();
  for (const question of ["Eventos de Recebimento", "Planos de Pagamento"]) {
    await expect(page.getByRole("heading", { name: question })).toBeVisible();
    await button(page, "À vista").tap();
  }
}

test("two instalments of a customer are paid by two cards, and receipted by e-mail", async ({ page }) => {
  await openBills(page);
  await button(page, "Buscar por CPF").tap();
  await page.getByLabel("CPF").fill("52998224725");
  await button(page, "CONFIRMAR").tap();
  await expect(page.getByRole("checkbox", { checked: true })).toHaveCount(2);
  await page.getByText("Subtotal").first().tap();
  await expect(page.getByText("Valor das Parcelas")).toBeVisible();
  await page.getByText("Saldo Disponível").tap();
  await expect(page.getByText("Valor das Parcelas")).toBeHidden();
  await page.getByRole("checkbox", { name: "Parcela 3 / 6" }).tap();
  await expect(page.getByText(/Há seleção de prestações posteriores.*4\/6/)).toBeVisible();
  await button(page, "OK").tap();
  await button(page, "PAGAR").tap();
  await button(page, "SEGUIR").tap();

  await page.getByLabel("Valor a pagar").fill("100,00");
  await payByDebit(page);
  await expect(page.getByText("Recebido: R$ 100,00")).toBeVisible();
  await payByDebit(page);
  await expect(page.getByRole("img", { name: "Documento" })).toBeVisible();
  expect(await books(page)).toEqual(["card 100 confirmed", "card 111.1 confirmed"]);

  await button(page, "Enviar por e-mail").tap();
  await expect(page.getByText("cliente@example.com")).toBeVisible();
  await button(page, "Enviar").tap();
  await button(page, "OK").tap();
  await button(page, "Nova venda").tap();
  await button(page, "OK").tap();
  await expect(total(page)).toContainText(/Total\s*R\$\s0,00/);
});

test("a scanned instalment whose confirmation fails at first is paid once", async ({ page, world }) => {
  await openBills(page);
  await button(page, "Ler código de barras").tap();
  await page.getByText("Cobranças", { exact: true }).tap();
  await page.getByRole("button", { name: "Parcela 3 do contrato 4711" }).tap();
  await button(page, "Finalizar Bipagem").tap();
  await button(page, "PAGAR").tap();
  await page.getByLabel("CPF").fill("52998224725");
  await button(page, "SEGUIR").tap();
  await disturb(world, { path: "/v1/billing-payment/confirm", status: 503 });
  await payByDebit(page);
  await expect(page.getByText("Falha ao confirmar transação, deseja tentar novamente?")).toBeVisible();
  await button(page, "OK").tap();
  await expect(page.getByRole("img", { name: "Documento" })).toBeVisible();
  expect(await books(page)).toEqual(["card 105.55 confirmed"]);
});
