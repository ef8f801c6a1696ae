import { expect, test } from "vitest";
import { openCart } from "../../../sandbox/cart";
import { product } from "../../../sandbox/sale";
import type { Business } from "../../foundation/Business";
import type { LineSource } from "../CartItem";
import type { SaleCart } from "../SaleCart";

const all: Partial<Business> = {
  price_change_behavior: "CONSTRAINED_PRICE",
  seller_identification_mode: "item",
};

test.each<[string, Partial<Business>, Partial<LineSource>, Partial<SaleCart>, string[]]>([
  ["every switch on", all, {}, {}, ["Preço", "Remover", "Vendedor"]],
  ["the built-in switches", {}, {}, {}, ["Remover"]],
  ["products read by their tags", { enables_rfid_reading: true }, {}, {}, []],
  ["no removal by a swipe", { item_exclusion_by_sliding: false }, {}, {}, []],
  ["a kit", all, { groupCode: "1" }, {}, ["Remover", "Vendedor"]],
  ["a loose product beside an order", all, {}, { orderRetrieved: true }, ["Remover", "Vendedor"]],
  ["a line of that order", all, { orderNumber: "7" }, { orderRetrieved: true }, ["Vendedor"]],
])("with %s", async (_case, business, line, sale, labels) => {
  const { ctrl, cart } = await openCart(business, product(line));
  Object.assign(cart, sale);
  expect(cart.fiscalItems.flatMap((each) => ctrl.lineOptions(each)).map(({ label }) => label)).toEqual(
    labels,
  );
});

test.each<[Partial<LineSource>, Partial<SaleCart>, boolean]>([
  [{}, {}, false],
  [{ orderNumber: "7" }, {}, true],
  [{ productType: "PARTNER" }, {}, true],
  [{ groupCode: "1" }, {}, true],
  [{ itemUuid: { type: "IMEI", value: "490154203237518" } }, {}, true],
  [{ epcTag: "E2801160" }, {}, true],
  [{ discounts: [{ source: "MANUAL_RULE", value: 1 }] }, {}, false],
  [{ restrictions: [{ type: "PERMISSION_RESTRICTION" }] }, {}, false],
  [{}, { destinationStoreNumber: "0015" }, true],
])("the quantity of %o in %o is fixed: %s", async (line, sale, isFixed) => {
  const { ctrl, cart } = await openCart({}, product(line));
  Object.assign(cart, sale);
  expect(cart.fiscalItems.map((each) => ctrl.isQuantityFixed(each))).toEqual([isFixed]);
});

test("no discount is given by hand while promotions are sought", async () => {
  const { ctrl, world } = await openCart(
    { manual_discount: true, promotion_engine_enabled: true },
    product(),
  );
  const labels = () => ctrl.lineOptions(ctrl.items[0]).map(({ label }) => label);
  expect(labels()).not.toContain("Descontos");
  await world.clock.advance(2000);
  expect(labels()).toContain("Descontos");
});
