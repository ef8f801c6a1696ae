import { beforeEach, expect, test } from "vitest";
import { World } from "../../sandbox/world";
import type { App } from "../app";

let world: World;
let app: App;
beforeEach(() => {
  world = new World("Android");
  app = world.app;
  app.routeGuard.install();
});
const current = () => app.screens.current?.state.name;

function signIn() {
  app.userService.currentUser = { username: "operador" };
  return app.platform.store.set("id_token", "token");
}

test("while nobody is signed in every road leads to the sign-in", async () => {
  await app.platform.store.set("id_token", "of an earlier run");
  for (const screen of ["calderine.cart", "calderine.barcode", "externalloading"] as const) {
    await app.screens.go(screen);
    expect(current()).toBe("login");
  }
  expect(app.platform.store.get("id_token")).toBeUndefined();
});

test("entering the sign-in ends the idle watch", async () => {
  app.idleWatcher.watch();
  await app.screens.go("login");
  world.clock.sleep(3_600_000);
  expect(app.idleWatcher.expired).toBe(false);
});

test.each([
  ["CAMERA", true, "calderine.camera-product-search", "calderine.camera-parking-ticket"],
  ["", true, "calderine.camera-product-search", "calderine.camera-parking-ticket"],
  ["camera", true, "calderine.sled-scanner-product-search", "calderine.scanner-parking-ticket"],
  ["SCANNER", false, "calderine.scanner-product-search", "calderine.scanner-parking-ticket"],
  ["SCANNER", "false", "calderine.scanner-product-search", "calderine.scanner-parking-ticket"],
])(
  "with codes read by %o and RFID %o, products are read on %s and tickets on %s",
  async (method, rfid, products, tickets) => {
    await signIn();
    const settings = { barcode_scanning_method: method, enables_rfid_reading: rfid };
    Object.assign(app.configService.config.business, settings);

    await app.screens.go("calderine.barcode");
    expect(current()).toBe(products);
    await app.screens.go("calderine.parking", { prevState: "calderine.cart" });
    expect(current()).toBe(tickets);
    expect(app.screens.current?.params.prevState).toBe("calderine.cart");
  },
);

test("asking for the reading screen that is already shown leaves it in place", async () => {
  await signIn();
  await app.screens.go("calderine.barcode");
  const { current: shown } = app.screens;
  await app.screens.go("calderine.barcode");
  expect(app.screens.current).toBe(shown);
});

test("an operator without a token must sign in again to read codes", async () => {
  app.userService.currentUser = { username: "operador" };
  await app.screens.go("calderine.productsearch");
  expect(current()).toBe("calderine.productsearch");
  await app.screens.go("calderine.barcode");
  expect(current()).toBe("login");
});
