import { expect, test } from "./fixtures";

// Browsers have no locks for a page that came over an unsafe connection, as from this made-up address.
for (const [connection, address] of [
  ["a safe", ""],
  ["an unsafe", "http://loja.example"],
])
  test(`over ${connection} connection, too, only one window has the app`, async ({ context, world }) => {
    await context.route("http://loja.example/**", async (route) =>
      route.fulfill({
        response: await route.fetch({
          url: route
            .request()
            .url()
            .replace(address as string, world.address),
        }),
      }),
    );
    const [first, second] = [await context.newPage(), await context.newPage()];
    await first.goto(`${address}/index.html`);
    await expect(first.locator("body.opening")).toHaveCount(0);
    await second.goto(`${address}/index.html`);
    const notice = second.getByText("já está aberto em outra janela");
    await expect(notice).toBeVisible();
    await first.close();
    await expect(notice).toBeHidden();
  });
