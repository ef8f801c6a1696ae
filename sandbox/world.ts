import { App } from "../src/app";
import { bodyOf } from "../src/platform/browser/fetchWire";
import type { Device } from "../src/platform/device";
import type { HttpWire } from "../src/platform/http";
import type { Platform } from "../src/platform/Platform";
import { BackOffice } from "./backOffice/BackOffice";
import { HandClock } from "./devices/handClock";
import { MemoryFiles } from "./devices/memoryFiles";
import { MemoryStore } from "./devices/memoryStore";
import { SimulatedDevice } from "./devices/simulatedDevice";

/** An app on simulated devices, talking to a back office of its own in the same process. */
export class World {
  readonly backOffice = new BackOffice();
  readonly clock = new HandClock();
  readonly store = new MemoryStore();
  readonly files = new MemoryFiles();
  device: SimulatedDevice;
  app: App;

  constructor(platform: Device["platform"] = "browser") {
    this.device = new SimulatedDevice(platform);
    this.app = new App(this.platform());
  }

  /** The app as it would be after a restart of the device: new memory, the same storage. */
  restart(): App {
    this.device = new SimulatedDevice(this.device.platform);
    this.app = new App(this.platform());
    return this.app;
  }

  private platform(): Platform {
    const { clock, store, device, files } = this;
    return {
      clock,
      store,
      device,
      http: wireTo(this.backOffice),
      files: device.onDevice ? files : undefined,
    };
  }
}

/** Requests that reach the back office without leaving the process. */
function wireTo(backOffice: BackOffice): HttpWire {
  return {
    async send({ method, url, headers, body, responseType }) {
      try {
        const answer = await backOffice.fetch(new Request(url, { method, headers, body: body ?? null }));
        return {
          kind: "answer",
          status: answer.status,
          statusText: answer.statusText,
          headers: Object.fromEntries(answer.headers),
          body: await bodyOf(answer, responseType),
        };
      } catch {
        return { kind: "error" };
      }
    },
  };
}
