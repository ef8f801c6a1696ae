import type { Page } from "@playwright/test";
import { disturb } from "../sandbox/steer";
import { books, button, expect, openCart, test, total } from "./fixtures";

const refusedNote = {
  path: "/v1/salesintegration/auth",
  status: 200,
  body: { nfceResponse: { cStat: "539", xMotivo: "Duplicidade de NF-e" } },
} as const;

async function payByCard(page: Page): Promise<void> {
  await button(page, "Pagar").tap();
  await button(page, "Débito").tap();
}

test("a sale with a CPF on its note is paid by card and printed, and the next one begins", async ({
  page,
  world,
}) => {
  world.backOffice.data.settings["calderine.business.enable-cpf-note"] = true;
  await openCart(page, "1001");
  await button(page, "Pagar").tap();
  await button(page, "Sim").tap();
  await page
    .getByLabel(/Documento|CPF/)
    .last()
    .fill("52998224725");
  await button(page, "Confirmar").tap();
  await button(page, "Débito").tap();

  await button(page, "Imprimir").tap();
  await page.getByRole("button", { name: "Impressora do aparelho - Interna" }).tap();
  await expect(page.getByText("Documento impresso na impressora: [Impressora do aparelho]")).toBeVisible();
  await button(page, "OK").tap();
  await expect(total(page)).toContainText(/Total\s*R\$\s0,00/);
});

test("a refused note is tried again; another is given up, and its card with it", async ({ page, world }) => {
  await openCart(page, "1001");
  await disturb(world, refusedNote);
  await payByCard(page);
  await expect(page.getByText("539 - Duplicidade de NF-e")).toBeVisible();
  await button(page, "OK").tap();
  await expect(page.getByText("Tentar efetivar a venda novamente?")).toBeVisible();
  await disturb(world, refusedNote);
  await button(page, "OK").tap();
  await expect(page.getByText("539 - Duplicidade de NF-e")).toBeVisible();
  await button(page, "OK").tap();
  await button(page, "Cancelar").tap();
  await expect(page.getByText("Valor total estornado: R$ 49,90")).toBeVisible();
  await button(page, "OK").tap();
  await payByCard(page);
  await expect(button(page, "Nova venda")).toBeEnabled();
  expect(await books(page)).toEqual(["card 49.9 undone", "card 49.9 confirmed"]);
});

test("a receipt goes out by e-mail, and the page is closed: the sale stands", async ({ page, world }) => {
  world.backOffice.data.settings["calderine.business.send-mail-enabled"] = true;
  await openCart(page, "1001");
  await payByCard(page);
  await button(page, "Enviar por e-mail").tap();
  await page.getByLabel("Para").fill("ana@example.com");
  await button(page, "Enviar").tap();
  await expect(page.getByText("Email enviado!")).toBeVisible();
  await page.reload();
  await expect(page.getByLabel("Usuário")).toBeVisible();
  expect(await books(page)).toEqual(["card 49.9 confirmed"]);
});
