import { expect, test } from "vitest";
import { openCart } from "../../../sandbox/cart";
import { popupOf, tap } from "../../../sandbox/operator";
import { callsTo } from "../../../sandbox/steer";

const card = { operationType: "GIFT_CARD_RELOAD", value: 50, documentNumber: "1" };
const recharge = { operationType: "MOBILE_RECHARGE", value: 20 };

async function open(...services: (typeof recharge)[]) {
  const screen = await openCart({});
  for (const service of services) screen.app.cartService.addServiceItem(service);
  await screen.app.screens.go("calderine.cart");
  return { ...screen, ctrl: screen.app.screens.current?.ctrl as typeof screen.ctrl };
}

test("a service that is taken out is given back", async () => {
  const { world, app, cart, ctrl } = await open(card, recharge);
  void ctrl.removeItem(cart.serviceItems[1] ?? card);
  await tap(app, "Sim");
  expect([cart.serviceItems, cart.totalValue]).toEqual([[card], 50]);
  const [call] = await callsTo(world, "/undo-authorization");
  expect(call?.body).toMatchObject({ nsu: cart.nsu, serviceItem: { value: 20 } });
});

test("giving the operation up gives back all of it and starts a new sale", async () => {
  const { world, app, cart, ctrl } = await open(card);
  const { nsu } = cart;
  void ctrl.cancelOperation();
  await tap(app, "OK");
  const [call] = await callsTo(world, "/services-integration/undo");
  expect(call?.body).toMatchObject({
    serviceOperation: { nsu, serviceItems: [card], payments: [], totalValue: 50, operatorCode: "1001" },
  });
  expect([cart.serviceItems, cart.totalValue]).toEqual([[], 0]);
});

test.each([
  [card, "calderine.giftcardsearch", undefined],
  [recharge, "calderine.cart", "Tipo de serviço inválido: MOBILE_RECHARGE"],
])("another one like $operationType", async (service, screen, message) => {
  const { app, ctrl } = await open(service);
  void ctrl.doNewOperation();
  await expect.poll(() => app.screens.current?.state.name).toBe(screen);
  if (message) expect(popupOf(app).request.message).toBe(message);
});

test("coupons are for products alone", async () => {
  const { app, cart, ctrl } = await open(card);
  app.configService.config.business.discount_coupon_mode = "CUPOM";
  expect(ctrl.couponEnabled).toBe(false);
  cart.serviceItems = [];
  expect(ctrl.couponEnabled).toBe(true);
});
