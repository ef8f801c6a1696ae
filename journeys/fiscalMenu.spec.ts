import { readFileSync } from "node:fs";
import { expect, test } from "./fixtures";

test("before anybody signs in, a file of the shop's goods and sales is made, and opened beside the handheld", async ({
  page,
  world,
}) => {
  world.backOffice.data.settings["calderine.business.fiscal-menu-ufs"] = "RJ;SP";
  await page.setViewportSize({ width: 1280, height: 900 });
  await page.goto("/");
  const app = page.frameLocator("iframe");
  const tap = (name: string) => app.getByRole("button", { name, exact: true }).click();
  await tap("Fiscal");
  await tap("Registros do PAF-NFC-e");
  await expect(app.getByLabel("De")).toBeFocused();
  await app.getByLabel("De").fill("01032027");
  await app.getByLabel("Até").fill("10032027");
  await tap("Estoque Parcial");
  await app.getByLabel("Descrição").fill("Boné");
  await app.getByLabel("Descrição").press("Enter");
  await tap("Gerar Relatório");
  await expect(app.getByText(/Arquivo gerado no dispositivo em '\/Quor\/NervaTolmo\/paf\//)).toBeVisible();
  await tap("OK");
  await expect(app.getByRole("button", { name: "Controle dos DAV" })).toBeVisible();

  await page.getByText("Aparelho", { exact: true }).click();
  const download = page.waitForEvent("download");
  await page.getByRole("button", { name: /^regPAFNFCe-0012.2027-03-10-/ }).click();
  const [first, second] = readFileSync(await (await download).path());
  expect([first, second]).toEqual([0x1f, 0x8b]);
});
