import type { Page } from "@playwright/test";
import { expect, openCart, test, total } from "./fixtures";

const settings = (page: Page, data: object) => page.request.put("/sandbox/settings", { data });
const refuseNote = (page: Page) =>
  page.request.post("/sandbox/faults", {
    data: {
      path: "/v1/salesintegration/auth",
      status: 200,
      body: { nfceResponse: { cStat: "539", xMotivo: "Duplicidade de NF-e" } },
    },
  });
const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

async function payByCard(page: Page): Promise<void> {
  await button(page, "Pagar").tap();
  await button(page, "Débito").tap();
}

test("a sale with a CPF on its note is paid by card and printed, and the next one begins", async ({
  page,
}) => {
  await settings(page, { "calderine.business.enable-cpf-note": true });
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

test("a refused note is tried again; another is given up, and its card with it", async ({ page }) => {
  await openCart(page, "1001");
  await refuseNote(page);
  await payByCard(page);
  await expect(page.getByText("539 - Duplicidade de NF-e")).toBeVisible();
  await button(page, "OK").tap();
  await expect(page.getByText("Tentar efetivar a venda novamente?")).toBeVisible();
  await refuseNote(page);
  await button(page, "OK").tap();
  await expect(page.getByText("539 - Duplicidade de NF-e")).toBeVisible();
  await button(page, "OK").tap();
  await button(page, "Cancelar").tap();
  await expect(page.getByText("Valor total estornado: R$ 49,90")).toBeVisible();
  await button(page, "OK").tap();
  await payByCard(page);
  await expect(button(page, "Nova venda")).toBeEnabled();
  const books = await (await page.request.get("/sandbox/books")).json();
  expect(books.map(({ state }: { state: string }) => state)).toEqual(["undone", "confirmed"]);
});

test("a receipt goes out by e-mail, and the page is closed: the sale stands", async ({ page }) => {
  await settings(page, { "calderine.business.send-mail-enabled": true });
  await openCart(page, "1001");
  await payByCard(page);
  await button(page, "Enviar por e-mail").tap();
  await page.getByLabel("Para").fill("ana@example.com");
  await button(page, "Enviar").tap();
  await expect(page.getByText("Email enviado!")).toBeVisible();
  await page.reload();
  await expect(page.getByLabel("Usuário")).toBeVisible();
  const books = await (await page.request.get("/sandbox/books")).json();
  expect(books).toMatchObject([{ state: "confirmed" }]);
});
