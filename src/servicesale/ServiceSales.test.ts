import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { onCall } from "../../sandbox/disasters";
import { tap } from "../../sandbox/operator";
import { onHandheld, receive } from "../../sandbox/sale";
import { callsTo, disturb } from "../../sandbox/steer";
import type { World } from "../../sandbox/world";
import { servicesToClose } from "../fiscal/closing/services";
import type { ServiceOperation } from "../fiscal/NFCeService";

const UNDO = "/v1/services-integration/undo";
const MINUTE = 60_000;

/** Takes 50 reais for a gift card that is loaded once it is paid. The back office fails, and the operator gives up. */
async function giveUpCard({ app }: World): Promise<void> {
  const card = { operationType: "GIFT_CARD_RELOAD", documentNumber: "700100000000000000016", value: 50 };
  app.cartService.addServiceItem(card);
  receive(app, 50);
  const end = app.closingService.close("services", servicesToClose(app));
  for (const answer of ["OK", "Cancelar", "OK"]) {
    await settled();
    await tap(app, answer);
  }
  expect(await end).toBe("givenUp");
}

test("services of sales that are given up are undone, also when the device can't read what it has stored before", async () => {
  const world = await onHandheld();
  const keep = (nsu: number) => {
    const sale = { nsu, date: "2027-03-10T14:00:00-03:00", serviceItems: [] } as Partial<ServiceOperation>;
    return world.app.serviceSales.keep(sale as ServiceOperation);
  };
  await keep(6);
  const app = world.restart();
  const { files } = world;
  const readText = files.readText.bind(files);
  files.readText = (path) =>
    path.includes("serviceSales") ? Promise.reject(new Error("I/O")) : readText(path);
  await onHandheld(world);
  for (const nsu of [7, 8]) await keep(nsu);
  await app.serviceSales.undoAbandoned();
  const undone = (await callsTo(world, UNDO)).map(({ body }) => body);
  expect(undone).toMatchObject([{ serviceOperation: { nsu: 7 } }, { serviceOperation: { nsu: 8 } }]);
});

test("a card that was loaded only after its sale was given up is unloaded with a later sale", async () => {
  const world = await onHandheld();
  const end = onCall(world, 0, async (load) => {
    world.clock.after(MINUTE / 2, () => void load());
    return new Response(null, { status: 504 });
  });
  await giveUpCard(world);
  end();
  await world.clock.advance(MINUTE);
  const loads = () => world.backOffice.data.giftCards.flatMap((card) => card.loads.map(({ state }) => state));
  expect(loads()).toEqual(["open"]);
  world.app.cartService.initCart();
  await settled();
  expect(loads()).toEqual(["undone"]);
});

test("a sale that was surely not registered is forgotten at once", async () => {
  const world = await onHandheld();
  await disturb(world, { path: "/v1/giftcard/atomicReload", status: 409 });
  await giveUpCard(world);
  expect(await callsTo(world, UNDO)).toHaveLength(1);
  world.restart();
  await onHandheld(world);
  expect(await callsTo(world, UNDO)).toHaveLength(1);
});
