import { App } from "../src/app";
import { wireOver } from "../src/platform/browser/fetchWire";
import { localCode } from "../src/platform/code";
import type { Device } from "../src/platform/device";
import type { HttpWire } from "../src/platform/http";
import type { Platform } from "../src/platform/Platform";
import { saleServices } from "../src/saleServices";
import { BackOffice } from "./backOffice/BackOffice";
import { HandClock } from "./devices/handClock";
import { Life } from "./devices/life";
import { MemoryFiles } from "./devices/memoryFiles";
import { MemoryLogs } from "./devices/memoryLogs";
import { MemoryStore } from "./devices/memoryStore";
import { SimulatedCamera } from "./devices/simulatedCamera";
import { SimulatedDevice } from "./devices/simulatedDevice";
import { SimulatedLio } from "./devices/simulatedLio";
import { SimulatedPermissions } from "./devices/simulatedPermissions";
import { SimulatedReader } from "./devices/simulatedReader";

/** An app on simulated devices, talking to a back office of its own in the same process. */
export class World {
  readonly clock = new HandClock();
  readonly backOffice = new BackOffice(this.clock);
  readonly permissions = new SimulatedPermissions();
  readonly logs = new MemoryLogs();
  /** Of the app's process: `life.stepsLeft = 3` lets it die at the fourth write or call from now. */
  life = new Life();
  store = new MemoryStore(this.life);
  files = new MemoryFiles(this.life);
  camera = new SimulatedCamera(this.clock);
  tef = this.reader();
  lio = new SimulatedLio(this.tef);
  device: SimulatedDevice;
  app: App;

  constructor(platform: Device["platform"] = "browser") {
    this.device = new SimulatedDevice(platform);
    this.app = this.open();
  }

  /** The app as it would be after a restart of the device: new memory, the same storage. */
  restart(): App {
    this.life.over = true;
    this.life = new Life();
    this.store = this.store.afterRestart(this.life);
    this.files = this.files.afterRestart(this.life);
    this.camera = new SimulatedCamera(this.clock);
    this.tef = Object.assign(this.reader(), { payments: this.tef.payments });
    this.lio = new SimulatedLio(this.tef);
    this.device = new SimulatedDevice(this.device.platform);
    this.app = this.open();
    return this.app;
  }

  private reader(): SimulatedReader {
    return new SimulatedReader(this.clock, (url, request) =>
      this.backOffice.fetch(new Request(url, request)),
    );
  }

  /** With all services, so that a test may begin anywhere. */
  private open(): App {
    const app = new App(this.platform());
    return Object.assign(app, saleServices(app));
  }

  private platform(): Platform {
    const { life, store, device, files, logs, permissions, camera, tef, lio } = this;
    const wire = wireTo(this.backOffice);
    const android = device.platform === "Android";
    return {
      clock: life.clock(this.clock),
      code: localCode,
      store,
      device,
      http: { send: (...request) => life.call(() => wire.send(...request)) },
      files: device.onDevice ? files : undefined,
      logs: device.onDevice ? undefined : logs,
      camera: device.onDevice ? camera : undefined,
      tef: device.onDevice ? life.port(tef) : undefined,
      lio: device.onDevice ? life.port(lio) : undefined,
      permissions: android ? permissions : undefined,
      fileWatch: android ? files : undefined,
    };
  }
}

/** Requests that reach the back office without leaving the process. */
function wireTo(backOffice: BackOffice): HttpWire {
  return wireOver((url, request) => backOffice.fetch(new Request(url, request)));
}
