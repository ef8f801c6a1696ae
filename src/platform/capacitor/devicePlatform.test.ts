import "fake-indexeddb/auto";
import { expect, test } from "vitest";
import { configureTerminal } from "../../../sandbox/configure";
import { World } from "../../../sandbox/world";
import { App } from "../../app";

/** What the shell of a device answers. The files are kept by the browser half of their plugin. */
const shell: Record<string, Record<string, unknown>> = {
  App: { addListener: "callback", exitApp: {}, getInfo: { version: "1.2.3" } },
  Device: {
    getBatteryInfo: { batteryLevel: 0.1, isCharging: false },
    getId: { identifier: "uuid-1" },
    getInfo: { platform: "android", model: "Cielo_LIO", osVersion: "12" },
  },
  DeviceIntegrity: { isRooted: { rooted: false } },
  FSWatchdog: { watch: "callback" },
  NetworkAddress: { wifi: { address: "10.0.0.9" } },
  RuntimePermissions: { hasAll: { granted: true } },
  SplashScreen: { hide: {} },
};
const asked: Record<string, unknown> = {};
const callbacks: Record<string, (value?: unknown) => void> = {};

Object.assign(globalThis, {
  window: globalThis,
  document: new EventTarget(),
  CapacitorCustomPlatform: { name: "android" },
  Capacitor: {
    PluginHeaders: Object.entries(shell).map(([name, operations]) => ({
      name,
      methods: Object.entries(operations).map(([operation, answer]) => ({
        name: operation,
        rtype: answer === "callback" ? "callback" : "promise",
      })),
    })),
    async nativePromise(plugin: string, operation: string, options: unknown) {
      asked[operation] = options ?? true;
      return shell[plugin]?.[operation];
    },
    async nativeCallback(
      _: string,
      operation: string,
      options: Record<string, string>,
      callback: () => void,
    ) {
      asked[operation] = options;
      callbacks[options.eventName ?? operation] = callback;
      return "1";
    },
  },
});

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
