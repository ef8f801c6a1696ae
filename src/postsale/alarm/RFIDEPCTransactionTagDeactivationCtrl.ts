import type { App } from "../../app";
import { bothForms } from "../../capture/epc";
import { SledPower } from "../../capture/SledPower";
import { SledSession } from "../../capture/SledSession";
import type { SledError, SledReading } from "../../platform/sled";
import type { Visit } from "../../shell/Visit";
import { newestFirst } from "../findSales";
import type { Transaction } from "../Transaction";
import { openForAlarms } from "./openForAlarms";

/** Finds a sale by one of its tags. */
export class RFIDEPCTransactionTagDeactivationCtrl {
  readonly session: SledSession;
  readonly power: SledPower;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
  ) {
    this.session = new SledSession(app, visit);
    this.power = new SledPower(app, visit, "rfid_reading_power");
    void this.connect();
  }

  async connect(): Promise<void> {
    const { alertService, utilService } = this.app;
    try {
      await this.session.read("SLED_RFID", (reading) => this.callbackResult(reading), { drop: true });
    } catch (failure) {
      const { errorCode } = failure as SledError;
      await this.visit.here(alertService.error(`Não foi possível conectar ao leitor RFID. [${errorCode}]`));
      await utilService.navigateBack();
    }
  }

  private async callbackResult({ raw }: SledReading): Promise<void> {
    const { alertService, busy, logService, transactionSearchService } = this.app;
    logService.info(`Leitura SLED: ${raw}`);
    const epcTags = bothForms(this.app, raw);
    let sales: Transaction[];
    try {
      const search = transactionSearchService.list({ epcTags });
      const { transactions } = await this.visit.here(busy.during("Consultando transação...", search));
      sales = transactions ?? [];
    } catch (failure) {
      await alertService.restError(failure, "Não foi possível consultar a venda.");
      return;
    }
    const sale = newestFirst(sales).find(({ availableFiscalItems }) =>
      availableFiscalItems?.some(({ epcTag }) => epcTag && epcTags.includes(epcTag)),
    );
    if (sale) await openForAlarms(this.app, sale);
    else await alertService.error(`Nenhuma transação foi encontrada para EPC: ${raw}.`);
  }
}
