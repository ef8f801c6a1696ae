import { ALARM_OFF, epcOf } from "../sandbox/devices/simulatedSled";
import { enter, expect, test } from "./fixtures";

test("a customer comes back with a live alarm: it is found by its tag, and switched off", async ({
  page,
  world,
}) => {
  const { data } = world.backOffice;
  data.settings["calderine.business.enables-rfid-reading"] = true;
  data.settings["calderine.business.operations"] = "RFID_DEACTIVATION";
  await page.goto("/");
  await enter(page);
  // Sells two tagged products. The sled then reaches only one of them to switch off its alarm.
  await page.evaluate(() => {
    for (const [place, tag] of desk.sled.tags.entries()) tag.near = place === 0 || place === 2;
    desk.sled.press();
  });
  await expect(page.getByRole("contentinfo").filter({ hasText: "Total" })).toContainText("R$ 209,80");
  await page.evaluate(() => {
    desk.sled.release();
    for (const [place, tag] of desk.sled.tags.entries()) tag.near = place === 0;
  });
  await page.getByRole("button", { name: "Carrinho", exact: true }).tap();
  await page.getByRole("button", { name: "Pagar" }).tap();
  await page.getByRole("button", { name: "Dinheiro" }).tap();
  await expect(page.getByLabel("Alarme ativo")).toHaveCount(1);
  await page.getByRole("button", { name: "Finalizar" }).tap();
  await page.getByRole("button", { name: "OK" }).tap();
  await page.getByLabel("Usuário").fill("supervisor");
  await page.getByLabel("Senha").fill("1234");
  await page.getByRole("button", { name: "Autorizar" }).tap();
  await page.getByRole("button", { name: "Nova venda" }).tap();
  await page.getByRole("button", { name: "OK" }).tap();

  await page.getByRole("button", { name: "Menu" }).tap();
  await page.getByRole("button", { name: "Operações" }).tap();
  await page.getByRole("button", { name: "Desativação de Alarmes" }).tap();
  await page.getByRole("button", { name: "Etiqueta RFID" }).tap();
  await expect(page.getByText("Pressione o gatilho")).toBeVisible();
  await page.evaluate(() => {
    for (const [place, tag] of desk.sled.tags.entries()) tag.near = place === 2;
    desk.sled.press();
    desk.sled.release();
  });
  await expect(page.getByText("Desativação de alarme executada com sucesso.")).toBeVisible();
  await page.getByRole("button", { name: "OK" }).tap();
  await expect(page.getByText("Pressione o gatilho")).toBeVisible();
  const silent = await page.evaluate(() => desk.sled.tags[2]?.epc);
  expect(silent).toBe(epcOf("1002", 3, ALARM_OFF));
  const [sold] = data.sales;
  expect(sold?.sale.fiscalItems.map((line) => line.epcTagAlarmDisabled)).toEqual([true, true]);
});
