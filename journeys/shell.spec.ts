/*
 * Checks what surrounds a sale: the end of an idle session, a supervisor's consent, the side menu,
 * the seller, and what happens when a screen fails. Time is moved by hand on the page's clock, so
 * ten idle minutes pass at once. Some tests change the catalogue itself to bring about a case,
 * such as a controlled medicine or a product that can't be drawn, and do so before they sign in.
 */
import { callsTo } from "../sandbox/steer";
import { drag, expect, openCart, openSearch, read, signIn, test } from "./fixtures";

test("an operator who walks away finds the sign-in", async ({ page, world }) => {
  await signIn(page);
  await page.getByRole("button", { name: "Menu" }).tap();
  // The format is minutes and seconds. After 10:00 the operator is still signed in, and five
  // seconds later no longer, so the limit lies between the two.
  await page.clock.fastForward("10:00");
  await expect(page.getByText("Olívia Operadora", { exact: true })).toBeVisible();

  await page.clock.fastForward("00:05");
  await expect(page.getByText("Sessão expirada!")).toBeVisible();
  await page.getByRole("button", { name: "OK" }).tap();
  await expect(page.getByRole("button", { name: "Entrar" })).toBeVisible();
  // The session is also ended at the back office, and just once.
  expect(await callsTo(world, "/signout")).toHaveLength(1);
});

test("a supervisor lets a medicine be sold without its prescription", async ({ page, world }) => {
  world.backOffice.data.settings["calderine.business.enable-prescription"] = true;
  // It has no automationCode, so the test reads it by its productCode.
  world.backOffice.data.products.push({
    productCode: "7777",
    productDescription: "Clonazepam 2 mg",
    productType: "PRESCRIPTION_CONTROLLED",
    unitValue: 18.9,
  });
  // Starts from the cart: declines to enter a prescription, which leads to the request for a
  // manager, and signs in there. "Confirmar" must stay disabled while the password is missing.
  // After a refusal the whole path can be walked again from "Pagar".
  const authorise = async (login: string) => {
    await page.getByRole("button", { name: "Pagar" }).tap();
    await page.getByRole("button", { name: "Cancelar" }).tap();
    await expect(page.getByText("é necessário autorização do gerente")).toBeVisible();
    await page.getByRole("button", { name: "OK" }).tap();
    await page.getByLabel("Login").fill(login);
    await expect(page.getByRole("button", { name: "Confirmar" })).toBeDisabled();
    await page.getByLabel("Senha").fill("1234");
    await page.getByRole("button", { name: "Confirmar" }).tap();
  };
  await signIn(page);
  await read(page, "7777");
  await page.getByRole("button", { name: "Adicionar ao carrinho" }).tap();
  await page.getByRole("button", { name: "Carrinho", exact: true }).tap();

  // An operator's own login isn't enough. The error has to be closed before "Pagar" can be tapped
  // again.
  await authorise("operador");
  await expect(page.getByText("Erro ao consultar autorização!")).toBeVisible();
  await page.getByRole("button", { name: "OK" }).tap();
  await authorise("supervisor");
  await expect(page.getByRole("heading", { name: "Autorização" })).toBeHidden();
  await expect(page.getByRole("button", { name: "Pagar" })).toBeHidden();
});

test("a finger draws the side menu in, and the sale's seller is found from the footer", async ({
  page,
  world,
}) => {
  world.backOffice.data.settings["calderine.business.seller-identification-mode"] = "venda";
  await openSearch(page);
  await page.getByRole("button", { name: "Vendedor" }).tap();
  await page.getByLabel("Login").fill("2001");
  // More than one button has this name at this point; the last is the one that belongs to the
  // search for a seller.
  await page.getByRole("button", { name: "Pesquisar" }).last().tap();
  await expect(page.getByText("Vânia Vendedora")).toBeVisible();
  await page.getByRole("button", { name: "Fechar", exact: true }).tap();
  await expect(page.getByRole("button", { name: "Vendedor identificado" })).toBeVisible();

  const menu = page.getByRole("dialog", { name: "Menu" });
  // A swipe to the right, from 60 to 220 at a height of 400, so it begins some way inside the
  // screen's edge.
  await drag(page, 400, 60, 220);
  await expect(menu).toBeVisible();
  await page.keyboard.press("Escape");
  await expect(menu).toBeHidden();
  // Taps the very corner of the button.
  await page.getByRole("button", { name: "Menu" }).tap({ position: { x: 4, y: 4 } });
  await menu.getByRole("button", { name: "Sair" }).tap();
  await page.getByRole("button", { name: "OK" }).tap();
  await expect(page.getByRole("button", { name: "Entrar" })).toBeVisible();
});

for (const path of ["/", "/index.html", "/gallery.html"])
  test(`no code that comes with a text runs in ${path}`, async ({ page }) => {
    await page.goto(path);
    // An inline handler runs unless the page's content security policy forbids it. The click works
    // on a button outside the document too, and runs a handler at once, so the title would already
    // be changed when it is checked.
    await page.evaluate(() => {
      const button = document.createElement("button");
      button.setAttribute("onclick", "document.title = 'taken'");
      button.click();
    });
    await expect(page).not.toHaveTitle("taken");
  });

test("a message leaves no empty space below the page", async ({ page }) => {
  await openCart(page, "1008");
  await page.getByRole("button", { name: "Pagar" }).tap();
  await page.getByRole("button", { name: "Débito" }).waitFor();
  // The difference is how far the content reaches beyond the window: a leftover strip of 40 pixels
  // would give 40. It is measured only once, hence the wait for "Débito" before it.
  expect(await page.evaluate(() => document.body.scrollHeight - innerHeight)).toBe(0);
});

test("a screen that can't be drawn gives way, and the sale goes on", async ({ page, world }) => {
  const [product] = world.backOffice.data.products;
  // A number in place of the seller's name makes the cart fail while it is drawn, though the
  // product can still be read and added.
  Object.assign(product, { seller: { login: "1", name: 7 } });
  await signIn(page);
  await read(page, "1001");
  await page.getByRole("button", { name: "Adicionar ao carrinho" }).tap();
  await page.getByRole("button", { name: "Carrinho", exact: true }).tap();
  await expect(page.getByText("Não foi possível mostrar esta tela.")).toBeVisible();
  await page.getByRole("button", { name: "OK" }).tap();
  await expect(page.getByRole("button", { name: "Informar Manualmente" })).toBeVisible();
  // The shirt's price is still there after the failure, so the sale was kept although its screen
  // was given up.
  await expect(page.getByText("R$ 49,90")).toBeVisible();
});
