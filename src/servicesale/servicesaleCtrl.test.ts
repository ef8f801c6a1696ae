import { expect, test } from "vitest";
import { openCart } from "../../sandbox/cart";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf } from "../../sandbox/operator";
import { product } from "../../sandbox/sale";
import { toJson } from "../foundation/json";
import type { ScreenName } from "../shell/states";
import type { AdditionalServicePlan } from "./ServiceSaleService";
import type { servicesaleCtrl } from "./servicesaleCtrl";

const plan = (id: string, type: string, value: number): AdditionalServicePlan => ({
  id,
  uid: `EXT-${id}`,
  type,
  value,
  warrantyPeriod: 12,
  description: `Plano ${id}`,
});
const year = plan("G12", "EXTENDED_WARRANTY", 10.1);
const twoYears = plan("G24", "EXTENDED_WARRANTY", 18.2);
const theft = plan("R12", "THEFT_FURTH_INSURANCE", 15);
const labour = plan("I1", "LABOR", 5);

/** Opens the choice of plans for a product, or for the first line of the cart. */
async function openPlans(inCart = false, chosen = product({ productCode: "4001", quantitySold: 2 })) {
  const shop = await openCart({ additional_services: true }, product({ serviceItemsAvailable: true }));
  const { app, cart } = shop;
  const show = async (params: object) => {
    const services = [year, twoYears, theft, labour];
    await app.screens.go<ScreenName>("calderine.servicesale", { services, ...params });
    return app.screens.current?.ctrl as servicesaleCtrl;
  };
  const edit = () => show({ item: cart.fiscalItems[0], updateAdditionalServices: true });
  const ctrl = inCart ? await edit() : await show({ item: chosen });
  const plans = (line = 0) => cart.fiscalItems[line]?.nonFiscalItems?.map(({ description }) => description);
  return { ...shop, ctrl, edit, plans };
}

test.each([
  ["one of a type", [year, theft], [year, theft], 35.1],
  ["another of its type takes its place, at the end", [year, theft, twoYears], [theft, twoYears], 43.2],
  ["a second tap takes it back", [year, year], [], 10],
])("%s", async (_rule, taps, chosen, total) => {
  const { ctrl } = await openPlans();
  expect([year, theft, labour].map((each) => ctrl.canChoose(each))).toEqual([true, true, false]);
  for (const each of taps) ctrl.choose(each);
  expect(ctrl.selection).toEqual(chosen);
  expect(ctrl.totalValue).toBe(total);
});

test("a product goes into the sale with its plans, whose names stay in the app", async () => {
  const { app, cart, ctrl, plans } = await openPlans();
  for (const each of [theft, year]) ctrl.choose(each);
  await Promise.all([ctrl.confirm(), ctrl.confirm()]);
  expect(cart.fiscalItems).toHaveLength(2);
  expect(app.screens.current?.state.name).toBe("calderine.cart");
  expect(plans(1)).toEqual(["Plano R12", "Plano G12"]);
  const line = JSON.parse(toJson(cart.fiscalItems[1]));
  expect(line).toMatchObject({ sequenceId: 2, quantitySold: 2 });
  expect(line.nonFiscalItems).toEqual(
    [theft, year].map(({ uid, type, value }, place) => ({
      value,
      externalCode: uid,
      warrantyPeriod: 12,
      warrantyValue: value,
      nonFiscalOperationType: type,
      sequenceId: place + 3,
    })),
  );
  expect(cart.totalValue).toBe(55.1);
});

test("without a plan the product is sold alone", async () => {
  const { cart, ctrl } = await openPlans();
  await ctrl.confirm();
  expect(cart.fiscalItems[1]).not.toHaveProperty("nonFiscalItems");
});

test("of a kit its products are sold, one of them with the kit's plans", async () => {
  const { cart, ctrl, plans } = await openPlans(
    false,
    product({ productCode: "2004", productType: "BUNDLE" }),
  );
  ctrl.choose(year);
  await ctrl.confirm();
  const [, ...lines] = cart.fiscalItems;
  expect(lines.length).toBeGreaterThan(1);
  expect(lines.map(({ groupCode }) => groupCode)).not.toContain(undefined);
  expect(plans(1)).toEqual(["Plano G12"]);
});

test("what the cart refuses is told", async () => {
  const { app, ctrl } = await openPlans();
  app.cartService.initCart();
  app.cartService.addServiceItem({ operationType: "MOBILE_RECHARGE", value: 15 });
  void ctrl.confirm();
  await settled();
  expect(popupOf(app).request.message).toMatch(/^Já existem itens de serviço/);
});

test("in the cart, plans are changed and taken off; one that is not on offer stays", async () => {
  const { cart, ctrl, edit, plans } = await openPlans(true);
  const old = { nonFiscalOperationType: "THEFT_FURTH_INSURANCE", value: 3, description: "Plano antigo" };
  cart.fiscalItems[0].nonFiscalItems = [old];
  ctrl.choose(year);
  await ctrl.confirm();
  const again = await edit();
  expect(again.selection).toEqual([year]);
  again.choose(twoYears);
  await again.confirm();
  expect([plans(), cart.totalValue]).toEqual([["Plano antigo", "Plano G24"], 31.2]);
  const third = await edit();
  third.choose(twoYears);
  await third.confirm();
  expect([plans(), cart.totalValue]).toEqual([["Plano antigo"], 13]);

  const fourth = await edit();
  fourth.choose(theft);
  await fourth.confirm();
  expect(plans()).toEqual(["Plano R12"]);
  const last = await edit();
  last.choose(theft);
  await last.confirm();
  expect([cart.fiscalItems[0].nonFiscalItems, cart.totalValue]).toEqual([undefined, 10]);
});
