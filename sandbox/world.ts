import { App } from "../src/app";
import { uuid } from "../src/foundation/uuid";
import { localCode } from "../src/platform/code";
import type { Device } from "../src/platform/device";
import type { Platform } from "../src/platform/Platform";
import { saleServices } from "../src/saleServices";
import { BackOffice } from "./backOffice/BackOffice";
import { HandClock } from "./devices/handClock";
import { Life } from "./devices/life";
import { MemoryFiles } from "./devices/memoryFiles";
import { MemoryLogs } from "./devices/memoryLogs";
import { MemoryStore } from "./devices/memoryStore";
import { type Devices, memoryOf, portsOf, remember, simulatedDevices } from "./devices/simulatedDevices";

/** The devices, each by its name. */
export interface World extends Devices {}

/** An app on simulated devices, with its own back office in the same process. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the constructor puts the devices there
export class World {
  readonly clock = new HandClock();
  readonly backOffice = new BackOffice(this.clock);
  readonly logs = new MemoryLogs();
  /** The life of the app's process: with `life.stepsLeft = 3` it dies at the fourth write or call from now. */
  life = new Life();
  store = new MemoryStore(this.life);
  files = new MemoryFiles(this.life);
  /** The milliseconds by which the device's own clock is ahead. */
  clockError = 0;
  app: App;
  private devices: Devices;

  constructor(platform: Device["platform"] = "browser") {
    this.devices = this.devicesFor(platform);
    this.app = this.open();
  }

  /** Restarts the device: the app gets new memory, and finds the same storage. */
  restart(): App {
    this.life.over = true;
    this.life = new Life();
    this.store = this.store.afterRestart(this.life);
    this.files = this.files.afterRestart(this.life);
    const memory = memoryOf(this.devices);
    this.devices = this.devicesFor(this.device.platform);
    remember(this.devices, memory);
    this.app = this.open();
    return this.app;
  }

  /** Another device of the same shop, with the same back office and card server. */
  beside(): World {
    const { backOffice, clock, device, tef } = this;
    const other = Object.assign(new World(device.platform), { backOffice, clock });
    other.device.uuid = uuid();
    other.restart();
    other.tef.payments = tef.payments;
    return other;
  }

  private devicesFor(platform: Device["platform"]): Devices {
    // Calls reach the back office without leaving the process.
    return simulatedDevices(platform, this.clock, (url, request) =>
      this.backOffice.fetch(new Request(url, request)),
    );
  }

  /** Opens the app with all its services, so that a test may begin anywhere. */
  private open(): App {
    Object.assign(this, this.devices);
    const app = new App(this.platform());
    return Object.assign(app, saleServices(app));
  }

  private platform(): Platform {
    const { clock, devices, life, store, files, logs } = this;
    const { onDevice, platform } = devices.device;
    return {
      clock: { ...life.clock(clock), now: () => new Date(clock.now().getTime() + this.clockError) },
      code: localCode,
      store,
      ...life.ports(portsOf(devices)),
      ...(onDevice ? { files } : { logs }),
      ...(platform === "Android" && { fileWatch: files }),
    };
  }
}
