import type { App } from "../../app";
import { SledSession } from "../../capture/SledSession";
import type { Visit } from "../../shell/Visit";
import { saleOfReceipt } from "../findSales";
import { readBySled } from "../readBySled";
import { openForAlarms } from "./openForAlarms";

/** Finds a sale by its receipt, which the sled reads. */
export class RFIDScannedTransactionTagDeactivationCtrl {
  readonly session: SledSession;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
  ) {
    this.session = new SledSession(app, visit);
    void this.connect();
  }

  async connect(): Promise<void> {
    await readBySled(this.app, this.visit, this.session, (code) => this.callbackResult(code));
  }

  async type(): Promise<void> {
    await this.app.utilService.navigateForward("calderine.rfid-typed-transaction-tag-deactivation");
  }

  private async callbackResult(code: string): Promise<void> {
    const { alertService, logService } = this.app;
    logService.info(`Leitura SLED-Barcode: ${code}`);
    try {
      const sale = await this.visit.here(saleOfReceipt(this.app, this.visit, code));
      if (sale) await openForAlarms(this.app, sale);
    } catch (failure) {
      await alertService.restError(failure, "Não foi possível consultar a venda.");
    }
  }
}
