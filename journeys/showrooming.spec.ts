/*
 * Sells goods that the shop doesn't have on its shelves, to be sent home or fetched in another
 * store. Both tests look a product up by its code, choose where it comes from, identify the
 * customer and pick a delivery. From there one pays at once and is checked in the stored sales,
 * while the other leaves an order to be paid later. The settings must be in place before the
 * search is opened.
 */
import type { Page } from "@playwright/test";
import { books, button, expect, openSearch, test, total } from "./fixtures";

test.beforeEach(async ({ page, world }) => {
  Object.assign(world.backOffice.data.settings, {
    "calderine.business.showrooming_enabled": true,
    "calderine.business.showrooming_generate_order_enabled": true,
  });
  await openSearch(page);
});

/**
 * Needs the search's code field on show, as the step before each test leaves it.
 */
async function sellFromElsewhere(page: Page, code: string): Promise<void> {
  await page.getByLabel("Código").fill(code);
  await page.keyboard.press("Enter");
  await button(page, "Showrooming").tap();
}

/** Identifies the customer, and opens the ways of delivery. */
async function identify(page: Page): Promise<void> {
  await button(page, "Cliente").tap();
  await button(page, "CPF").tap();
  // Entered with its dots and dash, so the field must accept the number in that form.
  await page.getByLabel("CPF").fill("529.982.247-25");
  await page.keyboard.press("Enter");
  await button(page, "Selecionar").tap();
  await button(page, "Carrinho").tap();
  await button(page, "Selecionar opções de entrega").tap();
}

test("what the shop doesn't have is sent to the customer, and paid with its freight", async ({
  page,
  world,
}) => {
  await sellFromElsewhere(page, "4005");
  await page.getByLabel("Informe o CEP").fill("13010070");
  await button(page, "Confirmar").tap();
  await button(page, "Adicionar ao carrinho").tap();
  await identify(page);
  await page.getByRole("button", { name: /expressa/ }).tap();
  // The freight joins the total as soon as the express delivery is chosen, before the address is
  // complete.
  await expect(total(page)).toContainText("R$ 3.524,90");
  await button(page, "Confirmar Dados do Cliente").tap();
  // The street comes from the postal code entered earlier; only the house number is left to fill
  // in.
  await expect(page.getByLabel("Logradouro*")).toHaveValue("Rua Treze de Maio");
  await page.getByLabel("Número*").fill("77");
  await button(page, "Confirmar").tap();
  await button(page, "Pagamento").tap();
  await button(page, "Débito").tap();
  await expect(button(page, "Nova venda")).toBeEnabled();
  expect(await books(page)).toEqual(["card 3524.9 confirmed"]);
  // Reads the sale directly and without retries, so "Nova venda" must be enabled first: with no
  // sale stored this line would throw.
  const [{ sale, state }] = world.backOffice.data.sales;
  expect(state).toBe("confirmed");
  expect(sale).toMatchObject({
    deliveryAddress: { zipCode: "13010070", addressNumber: "77" },
    fiscalItems: [{ deliveryOption: "WAREHOUSE_DELIVERY" }],
  });
});

test("a customer fetches it in another store, and pays his order later", async ({ page, world }) => {
  await sellFromElsewhere(page, "1003");
  await button(page, "Retirada").tap();
  await button(page, "Consultar lojas").tap();
  await button(page, "Adicionar ao carrinho").tap();
  await identify(page);
  // The button's name goes on after the store's, so only its beginning is matched.
  await page.getByRole("button", { name: /^Loja Campinas/ }).tap();
  await button(page, "Confirmar Dados do Cliente").tap();
  await button(page, "Confirmar").tap();
  await button(page, "Gerar Pedido").tap();
  await expect(page.getByText("Pedido: 1001 gerado com sucesso!")).toBeVisible();
  // The newest order is the last of the list. Its value is the product's price of 299,00 alone, as
  // nothing is added for fetching it.
  expect(world.backOffice.data.orders.at(-1)).toMatchObject({
    type: "SHOWROOMING",
    totalValue: 299,
    fiscalItems: [{ deliveryOption: "PICK_UP_IN_STORE" }],
  });
});
