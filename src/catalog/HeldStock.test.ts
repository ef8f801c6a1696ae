import { expect, test } from "vitest";
import { configureTerminal } from "../../sandbox/configure";
import { settled } from "../../sandbox/devices/handClock";
import { signedIn } from "../../sandbox/sale";
import { disturb } from "../../sandbox/steer";
import type { World } from "../../sandbox/world";
import type { SaleInfo } from "./SaleInfo";

const phone: SaleInfo = {
  productCode: "4001",
  productDescription: "Celular",
  itemUuid: { type: "IMEI", value: "490154203237518" },
};

/** Stock of the store that is kept back, after an operator has signed in again. */
async function keptAfterSignIn({ app, backOffice }: World): Promise<number> {
  await configureTerminal(app, "http://retaguarda:8080");
  await app.userService.login("operador", "1234");
  app.heldStock.abandon();
  await app.heldStock.releaseAbandoned();
  await settled();
  return backOffice.data.reservations.length;
}

test("a unit that the app kept back when it ended can be sold again", async () => {
  const world = await signedIn();
  await world.app.productService.reserveProduct(phone);
  expect(world.backOffice.data.reservations).toHaveLength(1);
  await settled();
  world.restart();
  expect(await keptAfterSignIn(world)).toBe(0);
});

test("one whose answer was lost, too", async () => {
  const world = await signedIn();
  await disturb(world, { path: "/v1/products/inventory/reserve", drop: "answer", times: 5 });
  const isReserved = world.app.productService.reserveProduct(phone).then(
    () => true,
    () => false,
  );
  await world.clock.advance(60_000);
  expect(await isReserved).toBe(false);
  expect(world.backOffice.data.reservations).toHaveLength(1);
  expect(await keptAfterSignIn(world)).toBe(0);
});

test("what the back office was not told is told again, but nothing of an order", async () => {
  const world = await signedIn();
  const { app } = world;
  const { groupId } = await app.productService.reserveProduct(phone);
  await disturb(world, { path: "/v1/products/inventory/cancel", status: 500 });
  await app.productService.release(groupId, [phone]);
  app.cartService.initCart();
  expect(await keptAfterSignIn(world)).toBe(0);

  await app.productService.reserveProduct(phone);
  app.cartService.initCart();
  expect(await keptAfterSignIn(world)).toBe(1);
});
