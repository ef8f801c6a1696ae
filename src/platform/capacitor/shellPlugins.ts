import { registerPlugin } from "@capacitor/core";

// The plugins of the device's shell, besides the official ones and the kits of readers and printers. When the shell
// lacks one, calls to it fail like any other refused call.

interface NetworkAddress {
  wifi(): Promise<{ address: string }>;
  mobile(): Promise<{ address: string }>;
}

interface DeviceIntegrity {
  /** True for a jailbroken device, too. */
  isRooted(): Promise<{ rooted: boolean }>;
}

/** Names of permissions are Android's, without the part before the last dot. */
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
