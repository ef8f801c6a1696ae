import { Capacitor, registerPlugin } from "@capacitor/core";
import type { DevicePrinter, PrintRequest, QuorPrint } from "../printer";

/** What the plugin of the printers' kit offers to the page. */
interface QuorPrintPlugin {
  listPrinters(): Promise<{ printers: DevicePrinter[] }>;
  print(request: PrintRequest): Promise<void>;
}

const plugin = registerPlugin<QuorPrintPlugin>("QuorPrint");

/** Nothing on a device without the kit. */
export function printerOfDevice(): QuorPrint | undefined {
  if (!Capacitor.isPluginAvailable("QuorPrint")) return undefined;
  return {
    listPrinters: async () => (await plugin.listPrinters()).printers,
    print: (request) => plugin.print(request),
  };
}
