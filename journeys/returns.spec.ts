/*
 * Sells goods, then takes them back as a refund to the card, as a credit for the next sale, or by
 * annulling the whole sale. The helpers follow the operator's path: fill and sell make a sale,
 * find opens an operation for it, and giveReason goes on to the reason. The results are compared
 * with the books, whose entries keep their order and show a refund as a negative sum. Since find
 * looks up the day's first sale, the goods to be returned must be sold first.
 */
import type { Page } from "@playwright/test";
import { disturb } from "../sandbox/steer";
import { books, button, expect, read, signIn, test } from "./fixtures";

// A supervisor signs in for all of these tests. Products go into the cart as soon as they are
// read, except the telephone, which waits for its IMEI.
test.beforeEach(async ({ page, world }) => {
  Object.assign(world.backOffice.data.settings, {
    "calderine.business.operations": "RETURN;ANNULMENT",
    "calderine.business.enables_automatic_addition_to_cart": true,
    "calderine.business.available-payment-methods": "DEBIT VOUCHER_HALVIX",
  });
  await signIn(page, "supervisor");
});

const SHIRT = { code: "7891000100103", name: "Camiseta básica" };
const JEANS = { code: "7891000100202", name: "Calça jeans" };
const TELEPHONE = { code: "7891000400104", name: "Celular" };
const TELEVISION = { code: "7891000400401", name: "Televisor 55 polegadas" };

/** Puts these products into the cart, a telephone by its IMEI, and goes on to the choice of a payment. */
async function fill(page: Page, ...products: (typeof SHIRT)[]): Promise<void> {
  for (const product of products) {
    await read(page, product.code);
    // Compares the object itself, so callers must pass the constant; a copy with the same code
    // would skip the IMEI and wait in vain for the message.
    if (product === TELEPHONE) {
      await button(page, "Adicionar ao carrinho").tap();
      await page.getByRole("dialog").getByRole("textbox").fill("490154203237518");
      await button(page, "OK").tap();
    }
    // The camera reads nothing until the product is in the cart.
    await expect(page.getByText(`Adicionado ao carrinho: ${product.name}`)).toBeVisible();
  }
  await button(page, "Carrinho").tap();
  await button(page, "Pagar").tap();
}

async function sell(page: Page, ...products: (typeof SHIRT)[]): Promise<void> {
  await fill(page, ...products);
  await button(page, "Débito").tap();
  // Leaves the till at an empty sale, from which the customer can be identified or the menu
  // opened.
  await startNextSale(page);
}

async function startNextSale(page: Page): Promise<void> {
  await button(page, "Nova venda").tap();
  await button(page, "OK").tap();
}

async function identify(page: Page): Promise<void> {
  await button(page, "Cliente").tap();
  await button(page, "CPF").tap();
  await page.getByLabel("CPF").fill("11144477735");
  await page.keyboard.press("Enter");
  await button(page, "Selecionar").tap();
}

/** Opens this operation for the terminal's first sale of the day, found by the data on its receipt. */
async function find(page: Page, operation: string): Promise<void> {
  await button(page, "Menu").tap();
  await button(page, "Operações").tap();
  await button(page, operation).tap();
  // These four values together name one sale: the store, the day without separators, terminal 7
  // and the receipt number that the first sale gets. A second sale in the same test would not be
  // found by them.
  await page.getByLabel("Código da Loja").fill("0012");
  await page.getByLabel("Data da Compra").fill("10032027");
  await page.getByLabel("Número do PDV").fill("7");
  await page.getByLabel("Número do NSU").fill("100");
  await button(page, "SEGUIR").tap();
}

async function giveReason(page: Page): Promise<void> {
  await button(page, "SEGUIR").tap();
  await page.getByText("Defeito no produto").tap();
  await button(page, "SEGUIR").tap();
}

test("a telephone comes back on the day it was sold, and its price to the card", async ({ page }) => {
  await sell(page, TELEPHONE);
  await identify(page);
  await find(page, "Devolução");
  await page.getByText("IMEI: 490154203237518").tap();
  await giveReason(page);
  // "Não" declines the credit, so the money goes back to the card once the dialog is confirmed.
  // The test below answers "Sim" at the same point.
  await button(page, "Não").tap();
  await page.getByRole("dialog").getByRole("button", { name: "Sim" }).tap();
  await expect(page.getByRole("heading", { name: "Comprovante" })).toBeVisible();
  // The refund is an entry of its own, and the payment before it stays as it was.
  expect(await books(page)).toEqual(["card 1899 confirmed", "card -1899 confirmed"]);

  await button(page, "Nova venda").tap();
  await identify(page);
  await find(page, "Devolução");
  // The telephone was all that was sold, so a second return of the same receipt finds nothing left
  // to give back.
  await expect(page.getByText("Não existem produtos para o cupom fiscal.")).toBeVisible();
});

test("one product of three is returned for a credit, which pays the next sale", async ({ page }) => {
  await sell(page, SHIRT, TELEPHONE, JEANS);
  await identify(page);
  await find(page, "Devolução");
  await page.getByText("IMEI: 490154203237518").tap();
  await giveReason(page);
  await button(page, "Sim").tap();
  await button(page, "Nova venda").tap();

  await identify(page);
  // Identifying the customer leads away from the reading screen; fill needs it again.
  await button(page, "Adicionar produtos").tap();
  await fill(page, TELEVISION);
  await button(page, "Voucher").tap();
  await page.getByRole("button", { name: "1.899,00" }).tap();
  await button(page, "Utilizar").tap();
  await button(page, "Débito").tap();
  await expect(button(page, "Nova venda")).toBeEnabled();
  // The sale was 49,90 + 1.899,00 + 159,90 = 2.108,80. The return adds no card entry, as its value
  // became the voucher. The television costs 2.519,10, so 620,10 remain for the card after the
  // voucher.
  expect(await books(page)).toEqual([
    "card 2108.8 confirmed",
    "voucher 1899 confirmed",
    "card 620.1 confirmed",
  ]);
});

test("an annulment that is refused is tried again", async ({ page, world }) => {
  await sell(page, SHIRT, JEANS);
  // Only the first attempt meets this answer; the retry gets through.
  await disturb(world, { path: "/v1/returns/return", status: 409, body: { message: "Fora do ar." } });
  await find(page, "Anulação");
  await expect(page.getByText("Total: R$ 209,80")).toBeVisible();
  await giveReason(page);
  await expect(page.getByText("Fora do ar.")).toBeVisible();
  await button(page, "OK").tap();
  await expect(page.getByText("Deseja tentar efetuar a anulação novamente?")).toBeVisible();
  await button(page, "OK").tap();
  await expect(page.getByRole("heading", { name: "Comprovante" })).toBeVisible();
  // The card is refunded before the back office agrees. Its refusal undoes that refund, and the
  // second attempt books a new one, so the sale's 209,80 go back exactly once.
  expect(await books(page)).toEqual(["card 209.8 confirmed", "card -209.8 undone", "card -209.8 confirmed"]);
});
