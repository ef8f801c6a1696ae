import { pluginHeaders, shell } from "./androidShell";

/** The last call of each operation. */
export const asked: Record<string, unknown> = {};
export const callbacks: Record<string, (value?: unknown, error?: unknown) => void> = {};

// The plugins look for the shell once, when they are first imported. So a test has to import this file before them.
Object.assign(globalThis, {
  window: globalThis,
  document: new EventTarget(),
  CapacitorCustomPlatform: { name: "android" },
  Capacitor: {
    PluginHeaders: pluginHeaders,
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
