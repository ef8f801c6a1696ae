import { finishedSales } from "../sandbox/backOffice/sales";
import { books, button, expect, fillCart, signIn, test } from "./fixtures";

test("a supervisor allows an exchange, and its voucher pays for another product", async ({ page, world }) => {
  let readers = 0;
  page.on("worker", () => readers++);
  const receipt = page.getByAltText("Documento");
  const { data } = world.backOffice;
  data.settings["calderine.business.operations"] = "EXCHANGE_V2";
  const isHers = ({ sale }: { sale: { customer?: { document?: string | undefined } } }) =>
    sale.customer?.document === "52998224725";
  data.past = finishedSales(world.backOffice).filter(isHers).slice(-2);
  await signIn(page);
  await button(page, "Menu").tap();
  await button(page, "Operações").tap();
  await button(page, "Troca").tap();
  await page.getByLabel("Usuário").fill("supervisor");
  await page.getByLabel("Senha").fill("1234");
  await button(page, "Autorizar").tap();
  await page.getByLabel("CPF de quem recebe o vale troca").fill("52998224725");
  await button(page, "SEGUIR").tap();
  await button(page, "CPF").tap();
  await button(page, "Avançar").tap();

  const receipts = page.getByRole("button", { name: /NSU/ });
  await expect(receipts).toHaveCount(2);
  await receipts.last().tap();
  await page.getByRole("button", { name: "informar o motivo" }).first().tap();
  await page.getByLabel("Defeito no produto").tap();
  await button(page, "OK").tap();
  await expect(page.getByText("1 selecionado(s)")).toBeVisible();
  const value = (await page.getByText("Total:").textContent())?.replace(/.*R\$\s/, "") ?? "";
  await button(page, "SEGUIR").tap();
  await expect(receipt).toBeVisible();
  await button(page, "Nova venda").tap();

  await fillCart(page, "1008", "1008", "1008");
  await button(page, "Pagar").tap();
  await button(page, "Vale Troca").tap();
  await button(page, "Buscar CPF").tap();
  await page.getByLabel("Digite o CPF do cliente").fill("52998224725");
  await button(page, "CONFIRMAR").tap();
  await page.getByRole("button", { name: value }).tap();
  await button(page, "Utilizar").tap();
  await button(page, "Débito").tap();
  await expect(button(page, "Nova venda")).toBeEnabled();
  const paid = Number(value.replace(".", "").replace(",", "."));
  expect((await books(page))[0]).toBe(`voucher ${paid} confirmed`);
  await expect(receipt).toBeVisible();
  // The receipt reader starts only once, because that takes long.
  expect(readers).toBe(1);
});
