import { disturb } from "../sandbox/steer";
import { expect, openSearch, test } from "./fixtures";

test("a typed code leads to a product, which is a tap from the cart", async ({ page }) => {
  await openSearch(page);
  // A scanner that works as a keyboard is heard even when no field has the focus.
  await page.getByRole("heading", { name: "Consulta de Produtos" }).tap();
  await expect(page.getByLabel("Código")).not.toBeFocused();
  await page.keyboard.type("7891000100103");
  await page.keyboard.press("Enter");
  await expect(page.getByRole("heading", { name: "Camiseta básica" })).toBeVisible();
  await page.getByRole("button", { name: "Adicionar ao carrinho" }).tap();
  await expect(page.getByRole("heading", { name: "Consulta de Produtos" })).toBeVisible();
  await expect(page.getByText("R$ 49,90")).toBeVisible();
});

test("of thousands of products only those in sight are drawn, and each can be sold", async ({
  page,
  world,
}) => {
  const { products } = world.backOffice.data;
  for (let number = 1; number <= 3000; number++)
    products.push({ productCode: `L${number}`, productDescription: `Livro ${number}`, unitValue: number });
  await openSearch(page);
  await page.getByLabel("Descrição").fill("livro");
  await page.getByRole("button", { name: "Pesquisar" }).tap();
  await expect(page.getByText("3000 item(ns)")).toBeVisible();

  const rows = page.getByRole("listitem");
  const last = page.getByRole("button", { name: "Adicionar ao carrinho: Livro 3000" });
  await expect(last).toHaveCount(0);
  await page.getByRole("main").evaluate((list) => list.scrollTo(0, list.scrollHeight));
  await last.tap();
  await expect(page.getByText("R$ 3.000,00").last()).toBeVisible();
  expect(await rows.count()).toBeLessThan(50);
});

test("a description from outside is there to be read, and does nothing", async ({ page, world }) => {
  world.backOffice.data.settings["calderine.business.product-details-enabled"] = true;
  const details = `<b onclick="alert(1)">Algodão</b> <a href="https://example.com">lavar à mão</a>
    <img src="x" onerror="document.title = 'taken'"><form><button>Comprar</button></form><style>* { display: none }</style>`;
  await disturb(world, { path: "/v1/products/details", status: 200, body: { details } });
  await openSearch(page);
  await page.getByLabel("Código").fill("1001");
  await page.keyboard.press("Enter");
  await page.getByText("Detalhes do produto").tap();
  const text = page.locator("details", { hasText: "Detalhes do produto" });
  await expect(text.getByText("lavar à mão")).toBeVisible();
  await expect(text.locator("a, form, style, [onclick], [onerror]")).toHaveCount(0);
  await expect(page).not.toHaveTitle("taken");
});

test("a section that arrives late leaves the one open that is being read; a tap closes it", async ({
  page,
  world,
}) => {
  const { settings } = world.backOffice.data;
  settings["calderine.business.product-details-enabled"] = true;
  settings["calderine.business.promotion-engine-enabled"] = true;
  await openSearch(page);
  await disturb(world, { path: "/v1/promotion/", delay: 2000 });
  await page.getByLabel("Código").fill("1001");
  await page.keyboard.press("Enter");
  await page.getByText("Detalhes do produto").tap();
  const details = page.locator("details", { hasText: "Detalhes do produto" });
  const conditions = page.locator("details", { hasText: "Condições Especiais" });
  await expect(details).toHaveAttribute("open");
  await expect(conditions).toHaveAttribute("open");
  await expect(details).toHaveAttribute("open");
  for (let taps = 0; taps < 2; taps++) await page.getByText("Condições Especiais").tap();
  await expect(conditions).toHaveAttribute("open");
  await expect(details).not.toHaveAttribute("open");
});

test("a player from outside plays, and finds no way into the app", async ({ page, world }) => {
  world.backOffice.data.settings["calderine.business.product-medias-enabled"] = true;
  const urls = ["http://films.example/player", `${world.address}/player`];
  const body = `<script>document.write("playing"); parent.document.title = "taken"</script>`;
  for (const url of urls) await page.route(url, (route) => route.fulfill({ contentType: "text/html", body }));
  const mediaDetails = urls.map((url) => ({ url, mimeType: "text/html", videoStream: "live" }));
  await disturb(world, { path: "/v1/media/products/code/1001", status: 200, body: { mediaDetails } });
  await openSearch(page);
  await page.getByLabel("Código").fill("1001");
  await page.keyboard.press("Enter");
  for (const place of [0, 1])
    await expect(page.frameLocator("iframe").nth(place).getByText("playing")).toBeAttached();
  await expect(page).not.toHaveTitle("taken");
});

test("a model leads choice by choice to the product that is sold", async ({ page, world }) => {
  world.backOffice.data.settings["calderine.business.sale-by-style"] = true;
  await openSearch(page);
  await page.getByLabel("Modelo").fill("110");
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "Preta" }).tap();
  await page.getByRole("button", { name: "GG" }).tap();
  await expect(page.getByRole("heading", { name: "Camisa polo preta GG" })).toBeVisible();
  await page.getByRole("button", { name: "Adicionar ao carrinho" }).tap();
  await expect(page.getByText("Adicionado ao carrinho: Camisa polo preta GG")).toBeVisible();
});

test("a phone is found by its IMEI, kept back for the sale, and sold once", async ({ page, world }) => {
  Object.assign(world.backOffice.data.settings, {
    "calderine.business.uuid-enabled": true,
    "calderine.business.enable-imei-iccid-validation": true,
    "calderine.business.reserve-product-required-enabled": true,
  });
  const search = async () => {
    await page.getByLabel("Identificador único").fill("490154203237518");
    await page.keyboard.press("Enter");
  };
  await openSearch(page);
  await search();
  await page.getByRole("button", { name: "Adicionar ao carrinho" }).tap();
  const question = page.getByRole("dialog", { name: "Identificador único" });
  await question.getByRole("textbox").fill("490154203237519");
  await question.getByRole("button", { name: "OK" }).tap();
  await page.getByRole("dialog", { name: "Erro" }).getByRole("button", { name: "OK" }).tap();
  await question.getByRole("textbox").fill("490154203237518");
  await question.getByRole("button", { name: "OK" }).tap();
  await expect(page.getByText("Adicionado ao carrinho: Celular")).toBeVisible();
  expect(world.backOffice.data.reservations).toHaveLength(1);

  await search();
  await expect(page.getByText("Já existe um item com o código")).toBeVisible();
});

test("favourites are marked on a list, and sold from their own", async ({ page, world }) => {
  Object.assign(world.backOffice.data.settings, {
    "calderine.business.favorite-products-enabled": true,
    "calderine.business.product-images-enabled": true,
  });
  await openSearch(page);
  await page.getByLabel("Descrição").fill("camis");
  await page.getByRole("button", { name: "Pesquisar" }).tap();
  await page.getByRole("button", { name: "Adicionar aos favoritos" }).first().tap();
  await page.getByRole("button", { name: /^Camiseta básica/ }).tap();
  await expect(page.getByRole("heading", { name: "Camiseta básica" })).toBeVisible();
  await expect(page.getByRole("main").locator("img")).toBeVisible();
  await page.getByRole("button", { name: "voltar" }).tap();

  await page.getByRole("button", { name: "Favoritos" }).tap();
  await page.getByRole("button", { name: "Adicionar ao carrinho: Camiseta básica" }).tap();
  await expect(page.getByText("Adicionado ao carrinho: Camiseta básica")).toBeVisible();
  await page.getByRole("button", { name: "Remover dos favoritos" }).tap();
  await page.getByRole("button", { name: "OK" }).tap();
  await expect(page.getByText("Você ainda não tem nenhum produto favoritado.")).toBeVisible();
});

test("what a product needs is asked for before it is sold", async ({ page }) => {
  const choose = async (code: string) => {
    await page.getByLabel("Código").fill(code);
    await page.keyboard.press("Enter");
    await page.getByRole("button", { name: "Adicionar ao carrinho" }).tap();
  };
  const ok = page.getByRole("button", { name: "OK" });
  await openSearch(page);

  // A partner's product needs its two labels.
  await choose("5001");
  await page.getByLabel("Dígitos Verificadores").first().fill("101");
  await page.getByLabel("Dígitos Verificadores").last().fill("222");
  await page.getByRole("button", { name: "Validar" }).tap();
  await expect(page.getByText("Item parceiro inválido")).toBeVisible();
  await ok.tap();
  await page.getByRole("button", { name: "voltar" }).tap();

  // Eye drops need their batch.
  await choose("3001");
  await page.getByRole("dialog", { name: "Lote" }).getByRole("textbox").fill("L100");
  await ok.tap();
  await expect(page.getByText("Adicionado ao carrinho: Colírio")).toBeVisible();

  // A knife needs a supervisor.
  await choose("6002");
  await ok.tap();
  await page.getByLabel("Usuário").fill("supervisor");
  await page.getByLabel("Senha").fill("1234");
  await page.getByRole("button", { name: "Autorizar" }).tap();
  await expect(page.getByText("Adicionado ao carrinho: Faca de chef")).toBeVisible();

  // A recalled product can't be sold.
  await choose("6003");
  await expect(page.getByText("Motivo: lote recolhido pelo fabricante")).toBeVisible();
  await ok.tap();
  await page.getByRole("button", { name: "voltar" }).tap();

  // A kit needs nothing: it brings its members along.
  await choose("2001");
  await expect(page.getByText("R$ 331,30")).toBeVisible();
});
