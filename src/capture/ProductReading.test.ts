import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { phone } from "../../sandbox/finishedSale";
import { popupOf, tap } from "../../sandbox/operator";
import { onHandheld } from "../../sandbox/sale";
import { callsTo, disturb } from "../../sandbox/steer";
import { PartnerProductCode } from "../catalog/PartnerProductCode";
import type { Business } from "../foundation/Business";
import type { HomeCtrl } from "../shell/HomeCtrl";
import type { ScreenName } from "../shell/states";
import type { ProductReading } from "./ProductReading";

const AUTOMATIC: Partial<Business> = { enables_automatic_addition_to_cart: true };
const EARRINGS = ["1", "2"].map(
  (part) => `5001$${part}${new PartnerProductCode().calculateCheckDigits("5001", part)}`,
) as [string, string];

type By = "camera" | "scanner";

async function open(by: By, business: Partial<Business> = AUTOMATIC) {
  const world = await onHandheld();
  const { app, clock } = world;
  Object.assign(app.configService.config.business, business);
  await app.screens.go(`calderine.${by}-product-search`);
  const screen = app.screens.current?.ctrl as ProductReading;
  const read = async (...codes: string[]) => {
    for (const code of codes) {
      // Waits, because the same product counts as still lying there.
      if (by === "camera") await clock.advance(2000);
      world[by].read(code);
      await settled();
    }
  };
  const lines = () =>
    app.cartService.cart.fiscalItems.map(({ productCode, quantitySold }) => `${quantitySold} ${productCode}`);
  const shown = () => app.popups.layers.length > 0 && String(popupOf(app).request.message);
  const place = () => app.screens.current?.state.name;
  return { world, app, screen, read, lines, shown, place };
}

test("codes that come quickly are products in their order, whatever the line does with the first ones", async () => {
  const { app, lines, read, shown, world } = await open("scanner");
  world.backOffice.data.products.push({ productCode: "0012", productDescription: "Pão", unitValue: 1 });
  await disturb(world, { path: "/v1/products/saleinfo", delay: 3000 });
  await read("0012", "9999", "3002", "1001");
  expect(lines()).toEqual([]);
  await world.clock.advance(3000);
  expect(shown()).toBe("Produto não encontrado!<br/>Código: <b>9999</b>");
  await tap(app, "OK");
  expect(lines()).toEqual(["1 0012", "50 3002", "1 1001"]);
  expect((await callsTo(world, "/saleinfo")).map(({ query }) => query.code)).toEqual([
    "0012",
    "9999",
    "3002",
    "1001",
  ]);
});

test("a search that fails names the code that is not sold, and the camera reads on", async () => {
  const { app, lines, read, shown, world } = await open("camera");
  await disturb(world, { path: "/v1/products/saleinfo", status: 500, body: {} });
  await read("1001");
  expect(shown()).toBe("Erro ao consultar produtos.<br>Código: <b>1001</b>");
  await tap(app, "OK");
  await read("1001");
  expect(lines()).toEqual(["1 1001"]);
});

test("what was not looked up when the operator left is not sold any more, and he is told", async () => {
  const { app, lines, read, shown, world } = await open("scanner");
  await disturb(world, { path: "/v1/products/saleinfo", delay: 1000 });
  await read("1001", "1002");
  await app.screens.go("calderine.cart");
  await world.clock.advance(1000);
  expect([lines(), shown()]).toEqual([[], "A consulta não terminou. Leia novamente:<br><b>1001\n1002</b>"]);
});

test.each<By>(["camera", "scanner"])(
  "what the %s has read for a sale that is given up is not sold in the next one",
  async (by) => {
    const { app, lines, read, shown, world } = await open(by);
    await disturb(world, { path: "/v1/products/saleinfo", delay: 1000 });
    await read("1001");
    const home = app.screens.shell?.ctrl as HomeCtrl;
    const done = home.newOrder();
    await tap(app, "OK");
    await done;
    await world.clock.advance(1000);
    expect([lines(), shown()]).toEqual([[], false]);
  },
);

test.each<[By, Partial<Business>, string]>([
  ["camera", {}, "1001"],
  ["scanner", {}, "1001"],
  // A phone is sold with its IMEI, and the detail asks for that.
  ["camera", AUTOMATIC, "4001"],
  // The detail asks for both labels.
  ["camera", {}, "5001"],
])("by %s with %o, %s opens its detail", async (by, business, code) => {
  const { app, lines, place, read } = await open(by, business);
  await read(code);
  await expect.poll(place).toBe("calderine.productdetail");
  expect(lines()).toEqual([]);
  expect(app.screens.current?.params).toMatchObject({
    currentItem: { productCode: code },
    prevState: "calderine.barcode",
    isPartnerItemReady: false,
  });
});

const [first, second] = EARRINGS;
test.each<[By, codes: string[], told: string | false, sold: string[]]>([
  ["camera", [first, second, "1001"], false, ["1 5001", "1 1001"]],
  ["scanner", [second, first, "1001"], false, ["1 5001", "1 1001"]],
  ["camera", ["5001", first, second], false, ["1 5001"]],
  ["scanner", [first, first], "Item parceiro inválido", []],
  ["camera", [first, first], "Item parceiro inválido", []],
  ["scanner", [first, "1001"], "Código inválido", []],
  // No label was read yet: the pair goes on waiting for both.
  ["scanner", ["5001", "1001", second, first], false, ["1 1001", "1 5001"]],
  // This is no label, because its digits are wrong.
  ["scanner", ["1001$199"], false, ["1 1001"]],
])("by %s, of %j the operator hears %s", async (by, codes, told, sold) => {
  const { app, lines, read, screen, shown } = await open(by);
  await read(...codes);
  expect([shown(), lines()]).toEqual([told, sold]);
  if (!told) return;
  await tap(app, "OK");
  expect(screen.partnership).toBeUndefined();
  await read("1002");
  expect(lines()).toEqual(["1 1002"]);
});

test("a pair that the camera read needs no labels in its detail; a new sale forgets the first one", async () => {
  const { app, place, read, screen } = await open("camera", {});
  await read(first);
  expect(screen.partnership).toBeDefined();
  app.cartService.initCart();
  expect(screen.partnership).toBeUndefined();
  await read(first, second);
  await expect.poll(place).toBe("calderine.productdetail");
  expect(app.screens.current?.params.isPartnerItemReady).toBe(true);
});

test.each<[By, sold: string[], place: string]>([
  ["camera", [], "calderine.productdetail"],
  ["scanner", ["1 5001"], "calderine.scanner-product-search"],
])("by %s, a supervisor lets the second label be missing", async (by, sold, then) => {
  const { app, lines, place, read, screen, world } = await open(by, {});
  await read(first);
  void screen.confirm();
  await settled();
  await tap(app, "Cancelar");
  // The camera still waits for it.
  expect(screen.partnership === undefined).toBe(by === "scanner");
  if (by === "scanner") await read(first);

  void screen.confirm();
  await settled();
  await tap(app, "Validar");
  Object.assign(popupOf(app).ctrl as object, { username: "supervisor", password: "1234" });
  await tap(app, "Autorizar");
  await expect.poll(place).toBe(then);
  await world.clock.advance(1);
  expect([lines(), app.popups.layers]).toEqual([sold, []]);
});

test("an emptied code is told, and the product still waits for its label", async () => {
  const { app, read, screen, shown } = await open("scanner");
  await read(first);
  void screen.confirm();
  await settled();
  Object.assign(popupOf(app).ctrl as object, { barCode: "" });
  await tap(app, "Validar");
  expect(shown()).toBe("Código inválido");
  await tap(app, "OK");
  expect(screen.partnership).toBeDefined();
});

test("who may sell half a pair is asked nothing", async () => {
  const { app, lines, read, screen } = await open("scanner", { ...AUTOMATIC, self_authorizer: true });
  app.userService.currentUser.permissions = ["partner-product"];
  await read(first);
  await screen.confirm();
  expect(lines()).toEqual(["1 5001"]);
});

test.each<[By, codes: string[], named: string[], Partial<Business>?]>([
  ["scanner", ["7891000500101", "1001"], ["7891000500101"]],
  ["camera", [first], [first]],
  // He hears of the first pair before another one takes its place.
  ["camera", ["5001", "5003"], ["5001", "5003"]],
  // An unknown code is told, and the pair goes on waiting.
  ["scanner", ["5001", "9999"], ["9999", "5001"]],
  ["scanner", ["5001", first, second], []],
  // The detail opens: of the pair, or of another product.
  ["camera", [first, second], [], {}],
  ["scanner", ["5001", "1001"], ["5001"], {}],
])("by %s, of %j the operator reads that %j are not in the sale", async (by, codes, named, business) => {
  const { app, read, shown, world } = await open(by, business);
  const rings = {
    productCode: "5003",
    productDescription: "Alianças",
    productType: "PARTNER",
    unitValue: 900,
  };
  world.backOffice.data.products.push(rings);
  await read(...codes);
  const told = [shown()];
  if (told[0]) await tap(app, "OK");
  await app.screens.go("calderine.cart");
  await world.clock.advance(1);
  told.push(shown());
  expect(told.flatMap((message) => /<b>(.*)<\/b>/.exec(`${message}`)?.[1] ?? [])).toEqual(named);
});

const SERVICES = { additional_services: true, item_multiplication_enabled: false };
test.each<[code: string, Partial<Business>, ScreenName, told: string[], onLeaving: string[]]>([
  ["4001", AUTOMATIC, "calderine.productdetail", [], ["1001\n1003"]],
  ["4004", { ...AUTOMATIC, ...SERVICES }, "calderine.servicesale", [], ["1001\n1003"]],
  ["1002", { ...AUTOMATIC, enable_screen_discount: true }, "calderine.productdiscounts", [], ["1001\n1003"]],
  // Every product opens its detail here, so nobody reads on without looking.
  ["4001", {}, "calderine.productdetail", ["1001"], []],
])("%s with %o opens %s; what is read after it is named: %j, then %j", async (...given) => {
  const [code, business, opened, told, onLeaving] = given;
  const { app, place, read, world } = await open("scanner", business);
  const messages = () =>
    app.popups.layers.map((layer) => layer.kind === "popup" && `${layer.request.message}`);
  const again = (codes: string) => `A consulta não terminou. Leia novamente:<br><b>${codes}</b>`;
  await disturb(world, { path: "/v1/products/saleinfo", delay: 1000 });
  await read(code, "1001");
  await world.clock.advance(1001);
  await expect.poll(place).toBe(opened);
  await world.clock.advance(1);
  // The scanner only types here. Someone reads the phone's number before he is asked for it.
  for (const typed of ["490154203237518", "1003"]) world.device.type(typed);
  await settled();
  expect(messages()).toEqual(told.map(again));
  app.cartService.addItem(phone("490154203237518", { quantitySold: 1 }));
  await app.screens.go("calderine.cart");
  await world.clock.advance(1);
  expect(messages()).toEqual([...told, ...onLeaving].map(again));
});

test.each<[By, code: string, told: boolean]>([
  ["camera", "1001", false],
  ["camera", "4004", true],
  ["scanner", "1001", true],
])("by %s, %s tells that services don't go with multiplied quantities: %s", async (by, code, told) => {
  const { app, lines, read, shown } = await open(by, {
    ...AUTOMATIC,
    additional_services: true,
    item_multiplication_enabled: true,
  });
  await read(code);
  expect(String(shown()).includes("desabilitar o multiplicador")).toBe(told);
  if (told) await tap(app, "OK");
  expect(lines()).toEqual([`1 ${code}`]);
});
