/*
 * Pays with a store card, a covenant and a face, and checks by `books` what was recorded in the
 * end. Each test first sets the payment methods it needs, then fills a cart with product 1001,
 * worth 49.9, and pays. Attempts that are refused come before the one that succeeds, so that the
 * records also show what a refusal leaves behind.
 */
import type { Page } from "@playwright/test";
import { books, button, enter, expect, fillCart, identify, openCart, signIn, test } from "./fixtures";

/** Fills these fields one after the other, and presses Enter in each. */
async function type(page: Page, fields: Record<string, string>): Promise<void> {
  // The fields are filled in the order in which they are written, which matters where Enter leads
  // on to the next one or sends the form.
  for (const [label, text] of Object.entries(fields)) {
    // Some fields have a label and others just a placeholder; either will do. `fill` also gives
    // the field the focus, which the Enter below relies on.
    await page.getByLabel(label).or(page.getByPlaceholder(label)).fill(text);
    await page.keyboard.press("Enter");
  }
}

test("a store card pays in instalments that are insured; a wrong password costs nothing", async ({
  page,
  world,
}) => {
  Object.assign(world.backOffice.data.settings, {
    "calderine.business.available-payment-methods": "TOTVSCARD_CREDIT_BOOK CASH",
    "calderine.business.payment-plan-enabled": true,
  });
  await openCart(page, "1001");
  await identify(page);
  await button(page, "Pagar").tap();
  // Chooses the instalments anew for each attempt, since a refusal leads back to the choice of a
  // payment method.
  const payWith = async (password: string) => {
    await button(page, "Carnê Cliente").tap();
    await page.getByText("Carnê sem entrada").tap();
    await page.getByText("3x sem juros").tap();
    await type(page, { "Senha do Cartão": password });
  };
  await payWith("9999");
  await expect(page.getByText("Pagamento não autorizado!")).toBeVisible();
  await button(page, "OK").tap();
  await payWith("1234");
  await expect(button(page, "Nova venda")).toBeEnabled();
  // The wrong password leaves a first entry that is undone and no payment. The right one adds a
  // confirmed entry and the single payment of 49.9.
  expect(await books(page)).toEqual(["TAVO 1 undone", "TAVO 1 confirmed", "privatelabel 49.9 confirmed"]);
});

test("a member of a covenant is identified, and pays with his credit", async ({ page, world }) => {
  Object.assign(world.backOffice.data.settings, {
    "calderine.business.available-payment-methods": "COVENANT CASH",
    "calderine.business.covenant-identification-types": "MERQ",
  });
  await signIn(page);
  await button(page, "Menu").tap();
  await page.getByText("Convênio", { exact: true }).tap();
  // Waits for the list: while it loads, typed text is lost, and so is a tap on a line that is about to move.
  await page.getByText("Clube dos Servidores").waitFor();
  // Typed without its accent, the name must still find "Associação dos Comerciários".
  await type(page, { Nome: "comerciarios" });
  await expect(page.getByText("Clube dos Servidores")).toBeHidden();
  // The keyboard closes, so that the results can be seen.
  await expect(page.getByLabel("Nome")).not.toBeFocused();
  await page.getByText("Associação dos Comerciários").tap();
  await type(page, { "Identificação Conveniado": "1007", "Senha Convênio": "1234" });
  await expect(page.getByText("Conveniado: Carla Conveniada")).toBeVisible();
  await button(page, "Selecionar").tap();
  await fillCart(page, "1001");
  await expect(page.getByText("Convênio: Associação dos Comerciários")).toBeVisible();
  await button(page, "Pagar").tap();
  await button(page, "Convênio").tap();
  await type(page, { "Senha do Cartão": "1234" });
  await expect(button(page, "Nova venda")).toBeEnabled();
  expect(await books(page)).toEqual(["covenant 49.9 confirmed"]);
});

test("who stands before the camera pays only if the store knows his face", async ({ page, world }) => {
  // Triples the time limit, as the way to the camera is gone twice.
  test.slow();
  Object.assign(world.backOffice.data.settings, {
    "calderine.business.biometric-payment-methods": "CREDIT",
    "calderine.business.payment-plan-enabled": true,
  });
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.goto("/");
  // On this wide page the app runs in a frame. What the operator taps is looked up in `app`, and
  // what stands before the camera is chosen on `page` around it.
  const app = page.frameLocator("iframe");
  const tap = (name: string) => app.getByRole("button", { name, exact: true }).tap();
  await enter(app);
  await fillCart(app, "1001");
  await identify(app);
  const chooseCredit = async () => {
    await tap("Crédito");
    await app.getByText("À vista").first().tap();
    // The same words name a group of plans and a plan in it. Waiting for the heading keeps `last`
    // from hitting the group's line again.
    await expect(app.getByRole("heading", { name: "Planos - À vista" })).toBeVisible();
    await app.getByText("À vista").last().tap();
    await expect(app.getByAltText("O que a câmera vê")).toBeVisible();
  };
  await tap("Pagar");
  await page.getByText("Reconhecimento facial").click();
  await page.getByRole("button", { name: "Outra pessoa" }).click();
  await chooseCredit();
  await tap("Sim");
  // Both questions have to be answered with no, in this order, before the payment is refused.
  for (const question of ["Biometria não identificada.", "O cliente é o mesmo da foto?"]) {
    await expect(app.getByText(question)).toBeVisible();
    await tap("Não");
  }
  await expect(app.getByText("Pagamento com Vak Pay não autorizado!")).toBeVisible();
  await tap("OK");

  await page.getByRole("button", { name: "Cliente", exact: true }).click();
  await chooseCredit();
  await tap("Sim");
  await expect(app.getByRole("button", { name: "Nova venda" })).toBeEnabled();
  // One entry in all: the refused attempt has left none.
  expect(await books(page)).toEqual(["card 49.9 confirmed"]);
});
