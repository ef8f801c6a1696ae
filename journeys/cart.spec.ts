import { drag, expect, openCart, test, total } from "./fixtures";

const MULTIPLIED = { "calderine.business.item-multiplication-enabled": true };

test("quantities are changed, a product goes, and the rest goes to its payment", async ({ page, world }) => {
  Object.assign(world.backOffice.data.settings, MULTIPLIED, {
    "calderine.business.product-query-shortcut-on-the-cart-screen-enabled": true,
    "calderine.business.allow-generate-order": true,
  });
  await openCart(page, "1001", "1002");
  const more = page.getByRole("button", { name: "Mais Camiseta básica" });
  for (let taps = 0; taps < 4; taps++) await more.tap();
  await expect(page.getByLabel("Quantidade de Camiseta básica")).toHaveValue("5");
  await expect(total(page)).toContainText("R$ 409,40");

  const quantity = page.getByLabel("Quantidade de Calça jeans");
  await quantity.tap();
  // The room that an open keypad leaves on a small handheld.
  await page.setViewportSize({ width: 320, height: 280 });
  await page.keyboard.type("12");
  await expect(quantity).toBeInViewport({ ratio: 0.6 });
  await expect(total(page)).toContainText("R$ 2.168,30");
  await page.setViewportSize({ width: 360, height: 640 });
  await page.keyboard.press("Enter");
  await expect(page.getByRole("button", { name: "Pagar" })).toBeDisabled();
  await page.clock.runFor(800);

  // Swipes over the first line.
  await drag(page, 170, 220, 60);
  await page.getByRole("dialog", { name: "Camiseta básica" }).getByRole("button", { name: "Remover" }).tap();
  await page.getByRole("button", { name: "Sim" }).tap();
  await expect(page.getByRole("heading", { name: "Camiseta básica" })).toBeHidden();
  await expect(total(page)).toContainText("R$ 1.918,80");
  await page.getByRole("button", { name: "Pagar" }).tap();
  await expect(page.getByRole("heading", { name: "Formas de pagamento", level: 1 })).toBeVisible();
  await page.getByRole("button", { name: "Carrinho", exact: true }).tap();
  await expect(page.getByRole("button", { name: "Pagar" })).toBeVisible();
});

test("an impossible quantity is reported and corrected", async ({ page, world }) => {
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

test("a comma or point ends the quantity, and what follows it goes nowhere", async ({ page, world }) => {
  Object.assign(world.backOffice.data.settings, MULTIPLIED);
  await openCart(page, "1001");
  const quantity = page.getByLabel("Quantidade de Camiseta básica");
  for (const [text, sum] of [
    ["12,5", "R$ 598,80"],
    ["3.5", "R$ 149,70"],
  ] as const) {
    await quantity.tap();
    // Enters text without keys, as the keyboard of a phone does.
    for (const letter of text) await page.keyboard.insertText(letter);
    await expect(total(page)).toContainText(sum);
    await page.clock.runFor(800);
    await expect(page.getByRole("button", { name: "Pagar" })).toBeEnabled();
    await expect(total(page)).toContainText(sum);
  }
  // A phone may also enter all at once.
  await quantity.fill("12,5");
  await expect(quantity).toHaveValue("12");
});

test("the cart tells what the customer gets, and opens no list that is empty", async ({ page, world }) => {
  const [shirt, trousers] = world.backOffice.data.products;
  Object.assign(shirt, { loyaltyData: { value: 5, points: 12 } });
  Object.assign(trousers, { loyaltyData: { value: 0, points: 0 } });
  await openCart(page, "1001", "1002");
  const lines = page.getByRole("listitem");
  await expect(lines.first()).toContainText(/Desconto: .*5,00.*\*Produto acumula 12 pontos.*44,90/);
  await expect(lines.last()).toContainText(/\*Produto não acumula pontos.*159,90/);
  for (const name of ["Cupons", "Presentes", "Sugestões"])
    await expect(page.getByRole("button", { name })).toBeDisabled();
});

test("the cart leads back to the products, above all once it is cleared", async ({ page }) => {
  const reading = page.getByRole("button", { name: "Informar Manualmente" });
  await openCart(page, "1001");
  await page.getByRole("button", { name: "Voltar aos produtos" }).tap();
  await expect(reading).toBeVisible();
  await page.getByRole("button", { name: "Carrinho", exact: true }).tap();
  await page.getByRole("button", { name: "Limpar Carrinho" }).tap();
  await page.getByRole("button", { name: "OK" }).tap();
  await expect(reading).toBeVisible();
  await page.getByRole("button", { name: "Carrinho", exact: true }).tap();
  await expect(page.getByText("O carrinho está vazio!")).toBeVisible();
  await expect(page.getByRole("button", { name: "Pagar" })).toBeDisabled();
  await page.getByRole("button", { name: "Adicionar produtos" }).tap();
  await expect(reading).toBeVisible();
});

test("a supervisor allows a lower price, and the product gets its seller", async ({ page, world }) => {
  Object.assign(world.backOffice.data.settings, {
    "calderine.business.price_change_behavior": "CONSTRAINED_PRICE",
    "calderine.business.price-change-reasons": "1=Avaria|2=Concorrência",
    "calderine.business.seller-identification-mode": "item",
  });
  const choose = async (option: string) => {
    await page.getByRole("button", { name: "Opções de Calça jeans" }).tap();
    await page.getByRole("button", { name: option }).tap();
  };
  const allow = async (username: string) => {
    await page.getByLabel("Usuário").fill(username);
    await page.getByLabel("Senha").fill("1234");
    await page.getByRole("button", { name: "Autorizar" }).tap();
  };
  const ok = page.getByRole("button", { name: "OK" });
  await openCart(page, "1002");
  await choose("Preço");
  await allow("operador");
  await expect(page.getByText("Autorização negada!")).toBeVisible();
  await ok.tap();

  await choose("Preço");
  await allow("supervisor");
  await page.getByLabel("Preço Novo").tap();
  await page.keyboard.type("14990");
  await page.getByRole("button", { name: "Salvar" }).tap();
  await expect(page.getByText("Selecione um motivo para a alteração do preço!")).toBeVisible();
  await ok.tap();
  await page.getByLabel("Motivo").selectOption("1=Avaria");
  await page.getByRole("button", { name: "Salvar" }).tap();
  await expect(total(page)).toContainText("R$ 149,90");

  await choose("Vendedor");
  await page.getByPlaceholder("Login").fill("2001");
  await page.getByRole("button", { name: "Pesquisar" }).tap();
  await ok.tap();
  await expect(page.getByText("2001 - VÂNIA VENDEDORA")).toBeVisible();
});

test("a large sale is paid only with a good document on it", async ({ page, world }) => {
  world.backOffice.data.settings["calderine.business.minimum-value-for-fiscal-identification-by-state"] =
    "SP=100";
  const pay = page.getByRole("button", { name: "Pagar" });
  const ok = page.getByRole("button", { name: "OK" });
  const document = page.getByLabel("Documento - Obrigatório");
  await openCart(page, "1002");
  await pay.tap();
  await page.getByRole("button", { name: "Não" }).tap();
  await expect(page.getByText("devem possuir identificação fiscal completa!")).toBeVisible();
  await ok.tap();

  await pay.tap();
  await page.getByRole("button", { name: "Sim" }).tap();
  await document.fill("52998224724");
  await expect(page.getByText("CPF inválido")).toBeVisible();
  await ok.tap();
  await document.fill("52998224725");
  await page.getByRole("button", { name: "Confirmar" }).tap();
  await expect(page.getByRole("heading", { name: "Formas de pagamento", level: 1 })).toBeVisible();
});

test("a medicine is sold with its prescription", async ({ page, world }) => {
  world.backOffice.data.settings["calderine.business.enable-prescription"] = true;
  await openCart(page, "3003");
  await page.getByRole("button", { name: "Pagar" }).tap();
  await expect(page.getByText("não adicionou nenhuma receita!")).toBeVisible();
  await page.getByRole("button", { name: "OK" }).tap();
  await page.getByLabel("Informe").fill("8001");
  await page.keyboard.press("Enter");
  await expect(page.getByText("Receita: 8001")).toBeVisible();
  await page.getByRole("button", { name: "Carrinho", exact: true }).tap();
  await page.getByRole("button", { name: "Pagar" }).tap();
  await expect(page.getByRole("heading", { name: "Formas de pagamento", level: 1 })).toBeVisible();
});
