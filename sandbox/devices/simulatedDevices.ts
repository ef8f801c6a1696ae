import type { Fetch } from "../../src/platform/browser/fetchWire";
import type { Clock } from "../../src/platform/clock";
import type { Device } from "../../src/platform/device";
import { SimulatedCamera } from "./simulatedCamera";
import { SimulatedDevice } from "./simulatedDevice";
import { SimulatedFaceCamera } from "./simulatedFaceCamera";
import { SimulatedLio } from "./simulatedLio";
import { SimulatedNetwork } from "./simulatedNetwork";
import { SimulatedPermissions } from "./simulatedPermissions";
import { SimulatedPrinter } from "./simulatedPrinter";
import { SimulatedReader } from "./simulatedReader";
import { SimulatedCt60, SimulatedScanner } from "./simulatedScanner";
import { SimulatedSled } from "./simulatedSled";

/**
 * All devices around the app. A new one is a line here, named as its port in `Platform`, with its simulation beside
 * this file and its panel in `desk/panels/<name>.tsx`.
 */
export function simulatedDevices(platform: Device["platform"], clock: Clock, fetch: Fetch) {
  const tef = new SimulatedReader(clock, fetch);
  const printer = new SimulatedPrinter(fetch);
  return {
    device: new SimulatedDevice(platform),
    network: new SimulatedNetwork(clock, printer.watching(fetch)),
    permissions: new SimulatedPermissions(),
    camera: new SimulatedCamera(clock),
    faceCamera: new SimulatedFaceCamera(clock),
    scanner: new SimulatedScanner(),
    ct60: new SimulatedCt60(),
    tef,
    lio: new SimulatedLio(tef),
    printer,
    sled: new SimulatedSled(clock),
  };
}

export type Devices = ReturnType<typeof simulatedDevices>;

/** The devices as ports of the app. A plain browser has no plugins. */
export function portsOf({ device, network, ...plugins }: Devices) {
  return { device, http: network, ...(device.onDevice && plugins) };
}

/** The fields that each device names in `keeps`. They outlast the app, and hold plain values. */
type Memory = Record<string, object>;

export function memoryOf(devices: Devices): Memory {
  const memories = Object.entries<object>(devices).map(([name, device]) => {
    const keeps: string[] = Reflect.get(device, "keeps") ?? [];
    return [name, Object.fromEntries(keeps.map((field) => [field, Reflect.get(device, field)]))];
  });
  return Object.fromEntries(memories);
}

export function remember(devices: Devices, memory: Memory): void {
  for (const [name, device] of Object.entries(devices)) Object.assign(device, memory[name]);
}
