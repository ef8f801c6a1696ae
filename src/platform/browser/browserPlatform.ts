import { systemClock } from "../clock";
import type { Device } from "../device";
import type { Platform } from "../Platform";
import type { KeyValueStore } from "../store";
import { fetchWire } from "./fetchWire";

/** The app in a plain browser: a back office, a store, and nothing of a device. */
export async function browserPlatform(): Promise<Platform> {
  return { clock: systemClock, http: fetchWire, store: memoryStore(), device: browserDevice };
}

function memoryStore(): KeyValueStore {
  const texts = new Map<string, string>();
  return {
    get: (key) => texts.get(key),
    set: async (key, value) => void texts.set(key, value),
    remove: async (key) => void texts.delete(key),
    keys: () => [...texts.keys()],
  };
}

const activity = ["pointerdown", "pointermove", "keydown", "wheel", "touchstart", "touchmove", "scroll"];

const browserDevice: Device = {
  onDevice: false,
  platform: "browser",
  appVersion: () => Promise.reject(new Error("Not on a device")),
  wifiAddress: () => Promise.reject(new Error("Not on a device")),
  mobileAddress: () => Promise.reject(new Error("Not on a device")),
  isRooted: async () => false,
  onBattery() {},
  onResume: (handler) =>
    document.addEventListener("visibilitychange", () => document.visibilityState === "visible" && handler()),
  onLink() {},
  onBackButton() {},
  onActivity(handler) {
    for (const event of activity) window.addEventListener(event, handler, { capture: true, passive: true });
    return () => {
      for (const event of activity) window.removeEventListener(event, handler, { capture: true });
    };
  },
};
