import { callsTo } from "../sandbox/steer";
import { expect, signIn, test } from "./fixtures";

test("a handheld restarts as it was, with the line still unplugged", async ({ page, world }) => {
  await page.goto("/");
  await expect(page.getByLabel("Usuário")).toBeVisible();
  await page.evaluate(() => {
    desk.network.line = "off";
  });

  await signIn(page);
  await expect(page.getByText("Erro de comunicação com o Servidor.")).toBeVisible();
  await page.getByRole("button", { name: "OK" }).tap();
  await page.evaluate(() => {
    desk.network.line = "on";
  });
  await page.getByRole("button", { name: "Entrar" }).tap();
  await expect(page.getByRole("button", { name: "Informar Manualmente" })).toBeVisible();
  expect(await callsTo(world, "/v1/devices/register")).toHaveLength(1);
});

test("each handheld is a terminal of its own, and stays so until it is a new one", async ({
  browser,
  page,
  world,
}) => {
  await page.goto("/");
  await expect(page.getByText("term.: 7")).toBeVisible();
  const other = await browser.newPage();
  await other.goto(world.address);
  await expect(other.getByText("term.: 8")).toBeVisible();
  const { uuid } = await other.evaluate(() => desk.device);
  await other.evaluate(() => sessionStorage.clear());
  await other.reload();
  await expect(other.getByText("term.: 8")).toBeVisible();
  expect(await other.evaluate(() => desk.device.uuid)).toBe(uuid);
  await other.goto(`${world.address}/?terminal=new`);
  await expect(other.getByLabel("Usuário")).toBeVisible();
  expect(await other.evaluate(() => desk.device.uuid)).not.toBe(uuid);
  await other.close();
});

test.describe(() => {
  test.use({ hasTouch: false, isMobile: false });

  test("with a mouse, the buttons that a finger swipes into sight are below their row", async ({
    page,
    world,
  }) => {
    world.backOffice.data.settings["calderine.business.showrooming_enabled"] = true;
    await signIn(page);
    await page.getByRole("button", { name: "Informar Manualmente" }).click();
    await page.getByLabel("Código").fill("1001");
    await page.getByLabel("Código").press("Enter");
    await expect(page.getByRole("button", { name: "Showrooming" })).toBeInViewport({ ratio: 1 });
  });
});

test("on a wide window the devices lie beside the app, and outlast it", async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.goto("/");
  const app = page.frameLocator("iframe");
  const open = (name: string) => page.getByText(name, { exact: true }).click();
  const line = page.getByRole("region", { name: "Rede" });
  await open("Rede");
  await line.getByRole("button", { name: "Desligada" }).click();
  await expect(app.getByLabel("Usuário")).toBeVisible();
  await open("Aparelho");
  await page.getByRole("button", { name: "Botão Voltar" }).click();
  await app.getByRole("button", { name: "Abrir Halvix Mobile" }).click();
  await app.getByRole("button", { name: "Configurações" }).click();
  await app.getByRole("button", { name: "Ler QR Code" }).click();
  await page.getByRole("button", { name: "QR Code da loja", exact: true }).click();
  await page.clock.runFor(1500);
  await expect(app.getByText("Erro de comunicação com o Servidor.")).toBeVisible();
  await open("Rede");
  await expect(line.getByRole("button", { pressed: true })).toHaveText("Desligada");
});

test("what is printed lies on the desk in its paper's width, the newest on top", async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.goto("/");
  const printer = page.getByRole("region", { name: "Impressora" });
  await expect(printer.getByRole("button", { name: "Não responde" })).toBeInViewport({ ratio: 1 });
  const print = (title: string, text: string) =>
    page.evaluate((job) => desk.printer.print({ uuid: "internal", mimeType: 1, paperType: 1, ...job }), {
      title,
      data: btoa(text),
    });
  await print("Primeiro", `${"-".repeat(42)}\n`);
  await print("Segundo", `${"=".repeat(43)}\n`);
  const papers = printer.getByRole("listitem");
  await expect(papers).toContainText(["Segundo", "Primeiro"]);
  // The 43rd character goes to a second line.
  const height = async (place: number) => (await papers.nth(place).locator("pre").boundingBox())?.height ?? 0;
  expect((await height(0)) - (await height(1))).toBeGreaterThan(10);

  await printer.getByRole("button", { name: "Sem papel" }).click();
  await expect(print("Terceiro", "")).rejects.toThrow("Impressora sem papel.");
});
