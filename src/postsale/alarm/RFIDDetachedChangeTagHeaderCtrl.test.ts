import { expect, test, vi } from "vitest";
import { settled } from "../../../sandbox/devices/handClock";
import { ALARM_OFF, ALARM_ON, epcOf } from "../../../sandbox/devices/simulatedSled";
import { popupOf, tap } from "../../../sandbox/operator";
import { onHandheld } from "../../../sandbox/sale";
import { withHeader } from "../../capture/epc";
import type { RFIDDetachedChangeTagHeaderCtrl } from "./RFIDDetachedChangeTagHeaderCtrl";

const [shirt, jeans, silent] = [epcOf("1001"), epcOf("1002"), epcOf("1007", 1, ALARM_OFF)];
const foreign = withHeader(epcOf("1008"), "ABC");

/** Opens the screen that gives tags this header, with these tags near. */
async function open(epcs: string[], changeHeadersTo: string | undefined = ALARM_OFF) {
  const world = await onHandheld();
  const { app, clock, sled } = world;
  app.configService.config.business.enables_rfid_reading = true;
  sled.tags = epcs.map((epc) => ({ epc, near: true }));
  await app.screens.go("calderine.rfid-detached-change-tag-header", { changeHeadersTo });
  await settled();
  const ctrl = app.screens.current?.ctrl as RFIDDetachedChangeTagHeaderCtrl;
  const read = async () => {
    sled.press();
    await clock.advance(500);
    sled.release();
  };
  const screen = () => app.screens.current?.state.name.replace("calderine.", "");
  return { app, clock, ctrl, read, screen, sled, statuses: () => [...ctrl.changeMap] };
}

test.each([
  [ALARM_OFF, "desativados", [silent]],
  [ALARM_ON, "ativados", [shirt, jeans]],
])("all tags near get the header %s, and those that have it are left alone", async (header, state, done) => {
  const { app, clock, ctrl, read, screen, sled, statuses } = await open(
    [shirt, jeans, silent, foreign],
    header,
  );
  const asked = vi.spyOn(sled, "changeEPCHeader");
  await read();
  expect(statuses()).toEqual(
    [shirt, jeans, silent, foreign].map((epc) => [epc, done.includes(epc) ? "OK" : ""]),
  );
  void ctrl.startWriting();
  await clock.advance(600);
  expect(asked.mock.lastCall?.[0].split(",")).toHaveLength(4 - done.length);
  expect(`${popupOf(app).request.message}`).toBe(`Todos os alarmes foram ${state} com sucesso!`);
  expect(sled.tags.every(({ epc }) => epc.startsWith(header))).toBe(true);
  await tap(app, "OK");
  await expect.poll(screen).toBe("rfid-product-search");
});

test("a tag out of reach is tried again alone; a new list has the others as they are now", async () => {
  const { app, clock, ctrl, read, sled, statuses } = await open([shirt, jeans]);
  await read();
  Object.assign(sled.tags[1] ?? {}, { near: false });
  void ctrl.startWriting();
  await clock.advance(600);
  expect([statuses(), app.popups.layers]).toEqual([
    [
      [shirt, "OK"],
      [jeans, "ERROR"],
    ],
    [],
  ]);
  const asked = vi.spyOn(sled, "changeEPCHeader");
  void ctrl.startWriting();
  await clock.advance(600);
  expect(asked.mock.lastCall?.[0]).not.toContain(shirt);

  await ctrl.startReading();
  await read();
  expect(statuses()).toEqual([[withHeader(shirt, ALARM_OFF), "OK"]]);
});

test("a pressed trigger is no fault; a sled that is taken off is told, and the tags wait", async () => {
  const { app, clock, ctrl, read, sled, statuses } = await open([shirt]);
  await read();
  sled.press();
  await ctrl.startWriting();
  sled.release();
  expect([app.popups.layers, ctrl.session.writing]).toEqual([[], false]);
  sled.takeOff();
  await ctrl.startWriting();
  expect(popupOf(app).request.message).toBe("Leitor RFID não conectado.");
  await tap(app, "OK");
  expect(statuses()).toEqual([[shirt, ""]]);
  sled.putOn();
  void ctrl.startWriting();
  await clock.advance(300);
  expect(statuses()).toEqual([[shirt, "OK"]]);
});

test("without a sled the operator is back at the operations", async () => {
  const { app, ctrl, screen, sled } = await open([shirt]);
  Object.assign(sled, { mood: "refusing" });
  void ctrl.startReading();
  await settled();
  expect(popupOf(app).request.message).toBe("Não foi possível conectar ao Sled [-7]");
  await tap(app, "OK");
  await expect.poll(screen).toBe("operations");
});

test("where the store has no such header, nothing is written", async () => {
  const { app, ctrl, read, sled } = await open([shirt], "");
  await read();
  await ctrl.startWriting();
  expect(popupOf(app).request.message).toBe(
    "O alarme das etiquetas não está configurado nesta loja. Procure o suporte.",
  );
  expect(sled.tags[0]?.epc).toBe(shirt);
});
