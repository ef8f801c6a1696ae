/*
 * Sells goods through a simulated RFID sled: tags are put near or far, the trigger is pressed, the
 * sale is paid, and the tags' alarms are compared with what the back office recorded.
 */
import { ALARM_OFF } from "../sandbox/devices/simulatedSled";
import { expect, signIn, test, total } from "./fixtures";

test("goods are sold as their tags are read, and leave the shop without an alarm", async ({
  page,
  world,
}) => {
  world.backOffice.data.settings["calderine.business.enables-rfid-reading"] = true;
  await signIn(page);
  await expect(page.getByText("Pressione o gatilho para ler os produtos.")).toBeVisible();
  const near = (...places: number[]) =>
    page.evaluate((chosen) => {
      // Sets every tag, so `near(0)` also moves tag 2 out of reach.
      for (const [place, tag] of desk.sled.tags.entries()) tag.near = chosen.includes(place);
    }, places);
  await near(0, 2);
  await page.evaluate(() => desk.sled.press());
  await expect(total(page)).toContainText("R$ 209,80");
  // The trigger stays pressed, and tags read again must not raise the total.
  await page.clock.runFor(5000);
  await page.evaluate(() => desk.sled.release());
  await expect(total(page)).toContainText("R$ 209,80");

  // With tag 2 away during payment, one alarm stays active until the items are read again.
  await near(0);
  await page.getByRole("button", { name: "Carrinho", exact: true }).tap();
  await page.getByRole("button", { name: "Pagar" }).tap();
  await page.getByRole("button", { name: "Dinheiro" }).tap();
  await expect(page.getByLabel("Alarme ativo")).toHaveCount(1);
  await expect(page.getByLabel("Alarme desativado")).toHaveCount(1);
  await near(2);
  await page.getByRole("button", { name: "Reler Itens" }).tap();
  await expect(page.getByRole("button", { name: "Nova venda" })).toBeEnabled();

  const [sold] = world.backOffice.data.sales;
  const silent = await page.evaluate(
    (header) => desk.sled.tags.filter(({ epc }) => epc.startsWith(header)).map(({ epc }) => epc.slice(3)),
    ALARM_OFF,
  );
  // The first three characters are left out on both sides, because they change with the alarm.
  expect(sold?.sale.fiscalItems.map(({ epcTag }) => epcTag?.slice(3))).toEqual(silent);
});
