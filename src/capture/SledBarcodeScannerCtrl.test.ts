import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import type { SimulatedSled } from "../../sandbox/devices/simulatedSled";
import { popupOf, tap } from "../../sandbox/operator";
import { onHandheld } from "../../sandbox/sale";
import { disturb } from "../../sandbox/steer";
import type { SledBarcodeScannerCtrl } from "./SledBarcodeScannerCtrl";

/** Opens the screen that reads barcodes, with a sled in this state. */
async function openReader(state: Partial<SimulatedSled> = {}) {
  const world = await onHandheld();
  const { app, sled } = world;
  const { business } = app.configService.config;
  Object.assign(business, { barcode_scanning_method: "HARDWARE", enables_rfid_reading: true });
  Object.assign(sled, state);
  await app.screens.go("calderine.barcode");
  await settled();
  const read = async (...codes: string[]) => {
    for (const code of codes) sled.scan(code);
    await settled();
  };
  const lines = () => app.cartService.cart.fiscalItems.map((line) => [line.productCode, line.quantitySold]);
  return { world, app, lines, read, sled };
}

test("codes read quickly are products in that order, each as often as it was read", async () => {
  const { app, lines, read, world } = await openReader();
  await disturb(world, { path: "/v1/products/saleinfo", delay: 500 });
  await read("1001", "1002", "1001", "3002");
  expect([app.busy.text, lines()]).toEqual(["Consultando '1001'", []]);
  await world.clock.advance(500);
  expect(lines()).toEqual([
    ["1001", 1],
    ["1002", 1],
    ["1001", 1],
    ["3002", 50],
  ]);
});

test("a code that finds nothing holds back the next one until it was read, one that asks for its batch does not", async () => {
  const { app, lines, read, world } = await openReader();
  await read("1001$1", "1002");
  expect(`${popupOf(app).request.message}`).toBe("Produto não encontrado!<br/>Código: <b>1001$1</b>");
  await tap(app, "OK");
  expect(lines()).toEqual([["1002", 1]]);

  await disturb(world, { path: "/v1/products/saleinfo", status: 500 });
  await read("1001");
  expect(popupOf(app).request.message).toBe("Não foi possível consultar item: 1001");
  await tap(app, "OK");
  await read("3001", "1003");
  expect(popupOf(app).request.subtitle).toBe("Informe o lote do produto");
  expect(lines()).toEqual([
    ["1002", 1],
    ["1003", 1],
  ]);
});

test.each<[Partial<SimulatedSled>, string[]]>([
  [{ isOn: false }, []],
  [{ mood: "refusing" }, ["Erro de conexão do Leitor SLED."]],
])(
  "with a sled that is %o the operator reads %j, and the handheld's own scanner sells",
  async (state, told) => {
    const { app, lines, world } = await openReader(state);
    app.configService.config.business.enables_automatic_addition_to_cart = true;
    for (const warning of told) {
      expect(popupOf(app).request.message).toBe(warning);
      await tap(app, "OK");
    }
    await expect.poll(() => app.screens.current?.state.name).toBe("calderine.scanner-product-search");
    world.scanner.read("1001");
    await settled();
    expect([lines(), app.popups.layers]).toEqual([[["1001", 1]], []]);
  },
);

test("a sled that was taken off reads on once it is connected again", async () => {
  const { app, lines, read, sled } = await openReader();
  const ctrl = app.screens.current?.ctrl as SledBarcodeScannerCtrl;
  sled.takeOff();
  expect(ctrl.session.isAbsent).toBe(true);
  sled.putOn();
  await ctrl.connect();
  await read("1001");
  expect([ctrl.session.isAbsent, lines()]).toEqual([false, [["1001", 1]]]);
});
