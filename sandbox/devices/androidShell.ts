/** The answers of a device's shell, by plugin. The files are kept by the browser half of their plugin. */
const shell: Record<string, Record<string, unknown>> = {
  App: { addListener: "callback", exitApp: {}, getInfo: { version: "1.2.3" } },
  Clipboard: { write: {} },
  Device: {
    getBatteryInfo: { batteryLevel: 0.1, isCharging: false },
    getId: { identifier: "uuid-1" },
    getInfo: { platform: "android", model: "Cielo_LIO", osVersion: "12" },
  },
  DeviceIntegrity: { isRooted: { rooted: false } },
  FaceCapture: { capture: "callback" },
  FSWatchdog: { watch: "callback" },
  HandheldScanner: { register: "callback", unregister: {} },
  NetworkAddress: { wifi: { address: "10.0.0.9" } },
  QuorPrint: { listPrinters: { printers: [{ uuid: "1", name: "Interna", paperType: 1 }] }, print: {} },
  RuntimePermissions: { hasAll: { granted: true } },
  // The body is the JSON text {"total":10.00}.
  ServerLine: {
    send: { status: 200, headers: { "Message-Key": "AB" }, body: "eyJ0b3RhbCI6MTAuMDB9" },
    setServerTrustMode: {},
  },
  SledConnector: { changeEPCHeader: "callback", connect: {}, setPower: {}, startReading: "callback" },
  SplashScreen: { hide: {} },
  ZemtaMobile: {
    isProviderSupported: { supported: true },
    executeTransaction: "callback",
    sendCallbackResponse: {},
  },
};
/** The last call of each operation. */
export const asked: Record<string, unknown> = {};
export const callbacks: Record<string, (value?: unknown, error?: unknown) => void> = {};

// The plugins look for the shell once, when they are first imported. So a test has to import this file before them.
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
