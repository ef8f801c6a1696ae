import { registerPlugin } from "@capacitor/core";

// What the device's shell brings besides the official plugins and the kits of readers and printers. Calls to one that a
// shell lacks fail, like any other refusal.

interface NetworkAddress {
  wifi(): Promise<{ address: string }>;
  mobile(): Promise<{ address: string }>;
}

interface DeviceIntegrity {
  /** Also for a jailbroken device. */
  isRooted(): Promise<{ rooted: boolean }>;
}

/** By Android's names, without what stands before the last dot. */
interface RuntimePermissions {
  hasAll(options: { names: string[] }): Promise<{ granted: boolean }>;
  requestAll(options: { names: string[] }): Promise<{ granted: boolean }>;
}

interface FSWatchdog {
  watch(
    options: { id: number; path: string; event: "DELETE" },
    callback: (event: { path?: string } | null, error?: unknown) => void,
  ): Promise<string>;
}

export const networkAddress = registerPlugin<NetworkAddress>("NetworkAddress");
export const deviceIntegrity = registerPlugin<DeviceIntegrity>("DeviceIntegrity");
export const runtimePermissions = registerPlugin<RuntimePermissions>("RuntimePermissions");
export const fsWatchdog = registerPlugin<FSWatchdog>("FSWatchdog");
