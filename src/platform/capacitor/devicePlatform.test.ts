import "fake-indexeddb/auto";
import { expect, test } from "vitest";
import { configureTerminal } from "../../../sandbox/configure";
import { asked, callbacks } from "../../../sandbox/devices/androidShell";
import { World } from "../../../sandbox/world";
import { App } from "../../app";

test("the app starts on a device's plugins, and finds again what it kept there", async () => {
  const { devicePlatform } = await import("./devicePlatform");
  const { http } = new World().app.platform;
  const start = async () => {
    const app = new App({ ...(await devicePlatform()), http, console: undefined });
    await app.startUp.run();
    return app;
  };
  const app = await start();
  expect(app.paymentProcessor.isInitialized()).toBe(true);
  expect(app.fields).toMatchObject({ appVersion: "1.2.3", ipAddress: "10.0.0.9", batteryAtMinimum: true });
  expect(app.configService.device.lio).toBe(true);
  await expect
    .poll(() => asked)
    .toMatchObject({
      hide: true,
      hasAll: { names: expect.arrayContaining(["CAMERA", "BLUETOOTH_CONNECT"]) },
      watch: { id: 1, event: "DELETE", path: "/storage/emulated/0/Quor/NervaTolmo/bin" },
    });
  await configureTerminal(app, "http://retaguarda:8080");

  const restarted = await start();
  const { configService, fields, platform, popups, userService } = restarted;
  expect(configService.config.storeNumber).toBe("0012");
  await restarted.fetchSaleServices();
  userService.currentUser = { username: "operador" };
  await platform.files?.remove(`${fields.fullRootFilePathBin}nsustorage.dat`);
  callbacks.watch?.({ path: "nsustorage.dat" });
  await expect.poll(() => popups.layers.map(({ kind }) => kind)).toEqual(["popup"]);
  expect(userService.isAuthenticated()).toBe(false);
  popups.closeAll();
  callbacks.backButton?.();
  await expect.poll(() => asked.exitApp).toBe(true);
});
