import type { App } from "../app";
import { AddRoad } from "../catalog/AddRoad";
import type { SledError, SledReading } from "../platform/sled";
import type { Visit } from "../shell/Visit";
import { findRead } from "./findRead";
import { SledSession } from "./SledSession";

/**
 * Puts products into the sale by their barcodes, which the sled reads. Without a sled it opens the screen for the
 * handheld's own scanner.
 */
export class SledBarcodeScannerCtrl {
  readonly session: SledSession;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
  ) {
    this.session = new SledSession(app, visit);
    void this.connect();
  }

  async connect(): Promise<void> {
    const { alertService, utilService } = this.app;
    const overlay = "Conectando ao SLED em modo de código de barras...";
    try {
      await this.session.read("SLED_SCANNER", (reading) => this.callbackResult(reading), { overlay });
    } catch (failure) {
      // An operator without a sled knows that: this screen opens after each product, and need not tell him again.
      if ((failure as SledError).errorCode !== "-32")
        await this.visit.here(alertService.warn("Erro de conexão do Leitor SLED."));
      await utilService.navigateWithoutHistory("calderine.scanner-product-search");
    }
  }

  /** Adds the product of a code. The next code is searched while this product may still ask for its batch or its number. */
  private async callbackResult({ raw }: SledReading): Promise<void> {
    const product = await findRead(this.app, this.visit, raw, {
      overlay: `Consultando '${raw}'`,
      failed: `Não foi possível consultar item: ${raw}`,
    });
    const prevState = "calderine.sled-scanner-product-search";
    if (product) void new AddRoad(this.app, this.visit, { prevState, isOneOfMany: true }).addRead(product);
  }
}
