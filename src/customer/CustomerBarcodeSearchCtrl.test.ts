import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { onHandheld } from "../../sandbox/sale";
import { callsTo } from "../../sandbox/steer";
import { World } from "../../sandbox/world";
import type { Business } from "../foundation/Business";

const CPF = "52998224725";
const CARD = "6060110000000017";
const SCREEN = "calderine.customerbarcodesearch";

async function open(business: Partial<Business>) {
  const world = new World("Android");
  world.device.model = "CT60";
  const { app } = world;
  await onHandheld(world);
  Object.assign(app.configService.config.business, business);
  await app.screens.go(SCREEN);
  return { world, app, shown: () => app.screens.current?.state.name };
}

const byCamera = { customer_identification_types: "SCANNED_CARD" };
const byCpf = { customer_identification_types: "CPF;SCANNED_CPF;SCANNED_CARD" };
const byScanner = { barcode_scanning_method: "SCANNER", ...byCamera };

test.each<[by: "camera" | "scanner" | "ct60", Partial<Business>, code: string, searchType: string]>([
  ["camera", byCamera, CARD, "SCANNED_CARD"],
  ["camera", byCpf, CPF, "CPF"],
  ["scanner", byScanner, CPF, "CPF"],
  ["ct60", byScanner, CARD, "SCANNED_CARD"],
])("by %s with %o, %s is a %s", async (by, business, code, searchType) => {
  const { app, world } = await open(business);
  world[by].read(code);
  const [{ query }] = await callsTo(world, "/v1/customer/list");
  expect(query).toMatchObject({ searchType, searchValue: code });
  await settled();
  expect(app.popups.layers).toMatchObject([{ kind: "window", ctrl: { customer: { document: CPF } } }]);
});

test.each<[Partial<Business>, then: string]>([
  [byCamera, SCREEN],
  [byCpf, "calderine.customermenu"],
])("with %o, a code that nobody has leads to %s", async (business, then) => {
  const { app, shown, world } = await open(business);
  world.camera.read("1");
  await settled();
  expect(popupOf(app).request.message).toContain("com o documento informado");
  await tap(app, "OK");
  await expect.poll(shown).toBe(then);
  // While the screen stays open, the camera reads on.
  await world.clock.advance(0);
  expect(world.camera.options !== undefined).toBe(then === SCREEN);
});
