import { expect, test } from "vitest";
import { configureTerminal } from "../../sandbox/configure";
import { settled } from "../../sandbox/devices/handClock";
import { receive, signedIn } from "../../sandbox/sale";
import { disturb } from "../../sandbox/steer";
import type { World } from "../../sandbox/world";
import { saleToClose } from "../fiscal/closing/sale";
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

test("one whose answer was lost, too, unless the operator has tried again and sold it", async () => {
  const world = await signedIn();
  const { app } = world;
  await disturb(world, { path: "/v1/products/inventory/reserve", drop: "answer", times: 5 });
  const isReserved = app.productService.reserveProduct(phone).then(
    () => true,
    () => false,
  );
  await world.clock.advance(60_000);
  expect(await isReserved).toBe(false);
  expect(world.backOffice.data.reservations).toHaveLength(1);
  // Another try that fails for good says nothing of the first one.
  await disturb(world, { path: "/v1/products/inventory/reserve", status: 503 });
  await expect(app.productService.reserveProduct(phone)).rejects.toMatchObject({ status: 503 });
  expect(await keptAfterSignIn(world)).toBe(0);

  await disturb(world, { path: "/v1/products/inventory/reserve", drop: "answer", times: 5 });
  const lost = app.productService.reserveProduct(phone).catch(() => undefined);
  await world.clock.advance(60_000);
  await lost;
  const { groupId } = await app.productService.reserveProduct(phone);
  await app.heldStock.forget([groupId]);
  expect(await keptAfterSignIn(world)).toBe(1);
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

test("a unit is sold for good, though the app ends while its sale is closed, or the operator signs out at the receipt", async () => {
  const world = await signedIn();
  const { groupId } = await world.app.productService.reserveProduct(phone);
  await settled();
  const { heldStock } = world.restart();
  // The sale is taken up again before anything else.
  await heldStock.forget([groupId]);
  expect(await keptAfterSignIn(world)).toBe(1);

  const { app } = world;
  app.configService.config.business.enable_reserve_products = true;
  app.cartService.initCart();
  const other: SaleInfo = { ...phone, itemUuid: { type: "IMEI", value: "352099001761481" } };
  const inventory = await app.productService.reserveProduct(other);
  app.cartService.addItem({ ...other, unitValue: 100, quantitySold: 1, inventory });
  receive(app, 100);
  expect(await app.closingService.close("sale", saleToClose(app))).toBe("done");
  await app.userService.logout(true);
  expect(await keptAfterSignIn(world)).toBe(2);
});
