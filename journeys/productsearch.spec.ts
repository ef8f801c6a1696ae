import { expect, signIn, test } from "./fixtures";

test("a typed code leads to a product, which is a tap from the cart", async ({ page }) => {
  await signIn(page);
  // As fast as a scanner that works as a keyboard.
  await page.getByLabel("Código").fill("7891000100103");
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
  await signIn(page);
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
  await page.request.post("/sandbox/faults", {
    data: { path: "/v1/products/details", status: 200, body: { details } },
  });
  await signIn(page);
  await page.getByLabel("Código").fill("1001");
  await page.keyboard.press("Enter");
  await page.getByText("Detalhes do produto").tap();
  const text = page.locator("details", { hasText: "Detalhes do produto" });
  await expect(text.getByText("lavar à mão")).toBeVisible();
  await expect(text.locator("a, form, style, [onclick], [onerror]")).toHaveCount(0);
  await expect(page).not.toHaveTitle("taken");
});
