import { Capacitor, registerPlugin } from "@capacitor/core";
import type { Ct60Reader, Scanner } from "../scanner";

type OnRead = (read: { code: string } | null, failure?: unknown) => void;

/** The plugin of the scanners that are built into handhelds. */
interface HandheldScannerPlugin {
  register(options: object, onRead: OnRead): Promise<string>;
  unregister(): Promise<void>;
}

interface Ct60ReaderPlugin {
  listen(options: object, onRead: OnRead): Promise<string>;
  claim(): Promise<void>;
  release(): Promise<void>;
}

const scanner = registerPlugin<HandheldScannerPlugin>("HandheldScanner");
const ct60 = registerPlugin<Ct60ReaderPlugin>("Ct60Reader");

/** Undefined on a device without a scanner. */
export function scannerOfDevice(): Scanner | undefined {
  if (!Capacitor.isPluginAvailable("HandheldScanner")) return undefined;
  return {
    register: (onRead, onError) => void scanner.register({}, told(onRead, onError)).catch(onError),
    unregister: () => scanner.unregister(),
  };
}

export function ct60OfDevice(): Ct60Reader | undefined {
  if (!Capacitor.isPluginAvailable("Ct60Reader")) return undefined;
  // Failures of `claim` are ignored: `listen` fails, too, and reports them.
  return {
    listen: (onRead, onError) => void ct60.listen({}, told(onRead, onError)).catch(onError),
    claim: () => void ct60.claim().catch(() => {}),
    release: () => void ct60.release().catch(() => {}),
  };
}

function told(onRead: (code: string) => void, onError: (reason: unknown) => void): OnRead {
  return (read, failure) => (read ? onRead(read.code) : onError(failure));
}
