import { beforeEach, expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { product, signedIn } from "../../sandbox/sale";
import { disturb } from "../../sandbox/steer";
import type { World } from "../../sandbox/world";
import type { App } from "../app";
import type { ProductSearchResultCtrl } from "./ProductSearchResultCtrl";
import type { SaleInfo } from "./SaleInfo";
import type { StockWindow } from "./StockWindow";

const PATH = "/v1/products/inventory/lookup";

let world: World;
let app: App;
beforeEach(async () => {
  world = await signedIn();
  app = world.app;
});

/** A unit of this store, as the search for its number finds it. */
const ownUnit = { itemUuid: { type: "IMEI", value: "490154203237518" }, batchCode: "L100" };

const lines = () => app.cartService.cart.fiscalItems;
const screen = () => app.screens.current?.state.name;

/** Opens the stock of a product from the list of search results. */
async function lookUp(chosen: SaleInfo): Promise<StockWindow> {
  await app.screens.go("calderine.productsearchresult", { prevState: "calderine.productsearch" });
  const list = app.screens.current?.ctrl as ProductSearchResultCtrl;
  await list.lookupInventory(chosen);
  const window = app.popups.layers.find((layer) => layer.kind === "window");
  return window?.ctrl as StockWindow;
}

async function take(stock: StockWindow, place: number, count: number): Promise<void> {
  const row = stock.rows[place];
  if (row) await stock.addExternalItemToCart({ ...row, quantitySold: count });
}

test("units from another store go into the sale, which then is for that store alone", async () => {
  const stock = await lookUp(product({ productType: "COMMON", ...ownUnit }));
  expect(stock.rows.map(({ availableQuantity, store }) => [store.number, availableQuantity])).toEqual([
    ["0012", 12],
    ["0015", 4],
  ]);
  await take(stock, 1, 3);
  expect(lines().map(({ quantitySold, itemUuid, batchCode }) => [quantitySold, itemUuid, batchCode])).toEqual(
    [1, 2, 3].map(() => [1, undefined, undefined]),
  );
  expect(screen()).toBe("calderine.productsearch");
  expect(app.cartService.getCurrentCartAction()).toBe("ORDER_REMOTE_CREATION");

  const next = await lookUp(product({ productCode: "1002", productType: "COMMON" }));
  expect(next.rows.map((row) => next.canAdd(row))).toEqual([false, true]);
});

test("a kit from another store comes whole, and only into the sale that it was chosen for", async () => {
  const late = await lookUp(product({ productCode: "2001" }));
  await disturb(world, { path: "/v1/products/saleinfo", delay: 1000 });
  const end = take(late, 1, 1);
  app.cartService.initCart();
  await world.clock.advance(1000);
  await end;
  expect(lines()).toEqual([]);

  await take(await lookUp(product({ productCode: "2001" })), 1, 1);
  expect(lines().map(({ productCode }) => productCode)).toEqual(["2001", "2002"]);
  expect([app.cartService.cart.destinationStoreNumber, screen()]).toEqual([
    "0015",
    "calderine.productsearch",
  ]);
});

test("a summary does not hide that a product is sold in packages", async () => {
  const stock = await lookUp(product({ productCode: "3002" }));
  expect(stock.rows[0]?.quantitySold).toBe(50);
  await take(stock, 0, 100);
  expect(lines().map(({ quantitySold }) => quantitySold)).toEqual([50, 50]);
});

test("a store that has no whole package left sells none", async () => {
  const stores = [49, 50].map((availableQuantity, place) => ({
    availableQuantity,
    store: { number: `001${place}` },
  }));
  await disturb(world, { path: PATH, status: 200, body: { productInventories: stores } });
  const stock = await lookUp(product({ productCode: "3002" }));
  expect(stock.rows.map((row) => stock.canAdd(row))).toEqual([false, true]);
});

test("units of this store are asked about one by one, until one is given up; a kit comes whole", async () => {
  app.configService.config.business.enable_reserve_products = true;
  const find = async (code: string) => (await app.productService.search({ code })).items[0] as SaleInfo;
  void take(await lookUp({ ...(await find("4001")), ...ownUnit }), 0, 3);
  // The number by which the product was found stands in the field already.
  for (const typed of [{}, { value: "356938035643809" }, { value: "" }]) {
    await settled();
    Object.assign(popupOf(app).ctrl as object, typed);
    await tap(app, "OK");
  }
  await expect.poll(screen).toBe("calderine.productsearch");
  expect(lines().map(({ inventory, itemUuid }) => [inventory?.groupId, itemUuid?.value])).toEqual([
    ["R1", "490154203237518"],
    ["R1", "356938035643809"],
  ]);

  await take(await lookUp(await find("2001")), 0, 1);
  expect(lines().map(({ productCode }) => productCode)).toEqual(["4001", "4001", "2001", "2002"]);
});

test("when the sale refuses a product, the operator is told and the window stays", async () => {
  const stock = await lookUp(product({ productType: "ECOMMERCE" }));
  void take(stock, 0, 2);
  await settled();
  expect(`${popupOf(app).request.message}`).toContain("só pode ser vendido via showrooming");
  expect([lines(), screen()]).toEqual([[], "calderine.productsearchresult"]);
});

test.each([
  [{ status: 200, body: { productInventories: [] } }, "Estoque não encontrado!"],
  [{ status: 200, body: {} }, "Estoque não encontrado!"],
  [{ status: 500, body: {} }, "Erro consultando estoque de produto no servidor!"],
] as const)("of an answer like %o the operator reads %s", async (answer, message) => {
  await disturb(world, { path: PATH, ...answer });
  expect(await lookUp(product({ productType: "COMMON" }))).toBeUndefined();
  await settled();
  expect(popupOf(app).request.message).toBe(message);
});
