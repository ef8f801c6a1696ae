import { Capacitor, registerPlugin } from "@capacitor/core";
import type { DevicePrinter, PrintRequest, QuorPrint } from "../printer";

/** The plugin of the printers' kit. */
interface QuorPrintPlugin {
  listPrinters(): Promise<{ printers: DevicePrinter[] }>;
  print(request: PrintRequest): Promise<void>;
}

const plugin = registerPlugin<QuorPrintPlugin>("QuorPrint");

/** Undefined on a device without the kit. */
export function printerOfDevice(): QuorPrint | undefined {
  if (!Capacitor.isPluginAvailable("QuorPrint")) return undefined;
  return {
    listPrinters: async () => (await plugin.listPrinters()).printers,
    print: (request) => plugin.print(request),
  };
}
