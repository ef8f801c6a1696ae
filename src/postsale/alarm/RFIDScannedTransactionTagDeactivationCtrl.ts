import type { App } from "../../app";
import { SledSession } from "../../capture/SledSession";
import type { SledError, SledReading } from "../../platform/sled";
import type { Visit } from "../../shell/Visit";
import { saleOfReceipt } from "../findSales";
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
    const { alertService, utilService } = this.app;
    const overlay = "Habilitando ao Leitor. Aguarde...";
    try {
      await this.session.read("SLED_SCANNER", (reading) => this.callbackResult(reading), {
        overlay,
        drop: true,
      });
    } catch (failure) {
      const { errorCode } = failure as SledError;
      const reason =
        errorCode === "-32" ? "Leitor não conectado." : `Não foi possível conectar ao Leitor: [${errorCode}]`;
      await this.visit.here(alertService.warn(reason));
      await utilService.navigateWithoutHistory("calderine.operations");
    }
  }

  async type(): Promise<void> {
    await this.app.utilService.navigateForward("calderine.rfid-typed-transaction-tag-deactivation");
  }

  private async callbackResult({ raw }: SledReading): Promise<void> {
    const { alertService, logService } = this.app;
    logService.info(`Leitura SLED-Barcode: ${raw}`);
    try {
      const sale = await this.visit.here(saleOfReceipt(this.app, this.visit, raw));
      if (sale) await openForAlarms(this.app, sale);
    } catch (failure) {
      await alertService.restError(failure);
    }
  }
}
