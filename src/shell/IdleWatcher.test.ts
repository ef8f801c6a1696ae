import { expect, test } from "vitest";
import { openSale, receive } from "../../sandbox/sale";
import type { World } from "../../sandbox/world";

const MINUTE = 60_000;

function watching() {
  const { world } = openSale();
  const seen = { expiries: 0 };
  world.app.events.on("IdleTimeout", () => seen.expiries++);
  world.app.idleWatcher.watch();
  return { world, seen, watcher: world.app.idleWatcher };
}

test.each<[last: string, act: (world: World) => void]>([
  ["touch", ({ device }) => device.emit("activity")],
  ["payment", ({ app }) => receive(app, 10)],
])("the session expires once, ten minutes and five seconds after the last %s", async (_last, act) => {
  const { world, seen } = watching();
  await world.clock.advance(9 * MINUTE);
  act(world);
  await world.clock.advance(10 * MINUTE + 4999);
  expect(seen.expiries).toBe(0);
  await world.clock.advance(1);
  expect(seen.expiries).toBe(1);

  world.device.emit("activity");
  await world.clock.advance(60 * MINUTE);
  expect(seen.expiries).toBe(1);
});

test("a countdown changed while the watch runs holds from the last touch on", async () => {
  const { world, seen, watcher } = watching();
  await world.clock.advance(50_000);
  world.app.configService.config.business.application_idle_timeout = 60;
  watcher.reckonAnew();
  await world.clock.advance(14_999);
  expect(seen.expiries).toBe(0);
  await world.clock.advance(1);
  expect(seen.expiries).toBe(1);
});

test("the first touch after a device slept too long finds the session over", async () => {
  const { world, seen, watcher } = watching();
  world.clock.sleep(20 * MINUTE);
  expect(watcher.expired).toBe(true);
  world.device.emit("activity");
  await world.clock.advance(20 * MINUTE);
  expect(seen.expiries).toBe(1);
});

test("nothing expires after the watch has ended", async () => {
  const { world, seen, watcher } = watching();
  watcher.unwatch();
  await world.clock.advance(60 * MINUTE);
  expect(seen.expiries).toBe(0);
});
