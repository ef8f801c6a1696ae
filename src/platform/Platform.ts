import type { Camera } from "./camera";
import type { Clock } from "./clock";
import type { AppCode } from "./code";
import type { Device } from "./device";
import type { FaceCamera } from "./faceCamera";
import type { FileStore } from "./files";
import type { FileWatch } from "./fileWatch";
import type { HttpWire } from "./http";
import type { Lio } from "./lio";
import type { LogStore } from "./logStore";
import type { Permissions } from "./permissions";
import type { QuorPrint } from "./printer";
import type { Ct60Reader, Scanner } from "./scanner";
import type { Sled } from "./sled";
import type { KeyValueStore } from "./store";
import type { Tef } from "./tef";

/** Everything outside the program: network, storage and devices. A port is absent when the device lacks its plugin. */
export interface Platform {
  clock: Clock;
  code: AppCode;
  http: HttpWire;
  device: Device;
  store: KeyValueStore;
  files?: FileStore | undefined;
  /** Keeps the logs where there are no `files`. */
  logs?: LogStore | undefined;
  permissions?: Permissions | undefined;
  camera?: Camera | undefined;
  faceCamera?: FaceCamera | undefined;
  scanner?: Scanner | undefined;
  ct60?: Ct60Reader | undefined;
  tef?: Tef | undefined;
  lio?: Lio | undefined;
  printer?: QuorPrint | undefined;
  sled?: Sled | undefined;
  fileWatch?: FileWatch | undefined;
  /** The console of a browser's developer tools. */
  console?: DebugConsole | undefined;
}

export type DebugConsole = Pick<Console, "debug" | "info" | "warn" | "error">;

type Operation = (...args: unknown[]) => unknown;

/**
 * Wraps the platform so that `redraw` is called after each of its answers, timers and callbacks. Only then, and after
 * events of the operator, can the screen have changed.
 */
export function withRedraw<Ports extends Partial<Platform>>(platform: Ports, redraw: () => void): Ports {
  const ports = Object.entries(platform).map(([name, port]) => [name, port && redrawing(port, redraw)]);
  return Object.fromEntries(ports) as Ports;
}

function redrawing(port: object, redraw: () => void): object {
  const operations = new Map<string | symbol, Operation>();
  return new Proxy(port, {
    get(target, name) {
      const value = Reflect.get(target, name);
      if (typeof value !== "function") return value;
      const known = operations.get(name) ?? operation(value.bind(target), redraw);
      operations.set(name, known);
      return known;
    },
  });
}

function operation(run: Operation, redraw: () => void): Operation {
  return (...args) => {
    const result = run(
      ...args.map((arg) => (typeof arg === "function" ? callback(arg as Operation, redraw) : arg)),
    );
    if (result instanceof Promise) result.then(redraw, redraw);
    return result;
  };
}

function callback(handler: Operation, redraw: () => void): Operation {
  return (...args) => {
    redraw();
    return handler(...args);
  };
}
