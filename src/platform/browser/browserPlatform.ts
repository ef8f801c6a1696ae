import { systemClock } from "../clock";
import type { Device } from "../device";
import type { Platform } from "../Platform";
import { onActivity } from "./activity";
import { fetchWire } from "./fetchWire";
import { indexedDbLogs } from "./indexedDbLogs";
import { openIndexedDbStore } from "./indexedDbStore";
import { onKey } from "./keys";
import { onlyWindow } from "./onlyWindow";
import { remoteCode } from "./remoteCode";

/** The app in a plain browser: a back office, a store, and nothing of a device. */
export async function browserPlatform(): Promise<Platform> {
  // Without this the browser may throw the payments away when its disk is full.
  navigator.storage?.persist?.().catch(() => {});
  const store = await openIndexedDbStore("nervatolmo", { turn: onlyWindow() });
  const logs = indexedDbLogs("nervatolmo-logs");
  return {
    clock: systemClock,
    code: remoteCode,
    http: fetchWire,
    store,
    logs,
    device: browserDevice,
    console,
  };
}

const browserDevice: Device = {
  onDevice: false,
  platform: "browser",
  // Missing on a page that did not come over a safe line.
  copy: async (text) => navigator.clipboard.writeText(text),
  appVersion: () => Promise.reject(new Error("Not on a device")),
  wifiAddress: () => Promise.reject(new Error("Not on a device")),
  mobileAddress: () => Promise.reject(new Error("Not on a device")),
  isRooted: async () => false,
  onBattery() {},
  onResume: (handler) =>
    document.addEventListener("visibilitychange", () => document.visibilityState === "visible" && handler()),
  onLink() {},
  onBackButton() {},
  onActivity,
  onKey,
};
