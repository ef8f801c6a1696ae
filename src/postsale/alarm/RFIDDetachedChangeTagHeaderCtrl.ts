import type { App } from "../../app";
import type { EpcTagStatus } from "../../capture/epc";
import { SledPower } from "../../capture/SledPower";
import { SledSession } from "../../capture/SledSession";
import { tellUnwritten } from "../../capture/tellUnwritten";
import type { SledError, SledReading } from "../../platform/sled";
import type { Visit } from "../../shell/Visit";

const POWER_OVERLAY = "Aguarde. Configurando Potência...";

/** Switches the alarms of any goods on or off, without a sale. */
export class RFIDDetachedChangeTagHeaderCtrl {
  readonly session: SledSession;
  /** The state of each tag by its EPC, in the order in which they were read. */
  readonly changeMap = new Map<string, EpcTagStatus>();
  private readonly readingPower: SledPower;
  private readonly writingPower: SledPower;
  private readonly header: string;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
    { changeHeadersTo = "" }: { changeHeadersTo?: string },
  ) {
    this.header = changeHeadersTo;
    this.session = new SledSession(app, visit);
    this.readingPower = new SledPower(app, visit, "rfid_reading_power", POWER_OVERLAY);
    this.writingPower = new SledPower(app, visit, "rfid_writing_power", POWER_OVERLAY);
    void this.startReading();
  }

  get disableOp(): boolean {
    return this.header === this.app.configService.config.business.epc_disable_prefix;
  }
  get power(): SledPower {
    return this.session.writing ? this.writingPower : this.readingPower;
  }
  get allDone(): boolean {
    return [...this.changeMap.values()].every((status) => status === "OK");
  }

  /** Begins a new list of tags. */
  async startReading(): Promise<void> {
    const { utilService } = this.app;
    this.changeMap.clear();
    try {
      await this.session.read("SLED_RFID", (reading) => this.add(reading), {
        overlay: "Aguarde. Iniciando leitura...",
      });
    } catch (failure) {
      await this.visit.here(tellUnwritten(this.app, failure as SledError));
      await utilService.navigateWithoutHistory("calderine.operations");
    }
  }

  async startWriting(): Promise<void> {
    const { changeMap, header, session } = this;
    const { alertService, logService, utilService } = this.app;
    const epcs = [...changeMap].filter(([, status]) => !status || status === "ERROR").map(([epc]) => epc);
    if (!epcs.length) return logService.warn("Não há items para alteração.");
    for (const epc of epcs) changeMap.set(epc, "");
    logService.info(`Cabeçalho configurado para alteração: '${header}'`);
    try {
      await session.rewrite(epcs, header, (epc, status) => changeMap.set(epc, status));
      if ([...changeMap.values()].every(Boolean))
        logService.info("Todas as tags obtiveram resposta. Sled foi desconectado.");
    } catch (failure) {
      const { errorCode, message } = failure as SledError;
      // Error -4 means that the trigger is pressed: the operator only has to let go of it.
      if (errorCode === "-4") logService.info(`SLED ocupado: ${message}`);
      else tellUnwritten(this.app, failure as SledError);
    }
    if (!this.allDone) return;
    const state = this.disableOp ? "desativados" : "ativados";
    await this.visit.here(alertService.info(`Todos os alarmes foram ${state} com sucesso!`));
    await utilService.navigateToMainScreen();
  }

  private add({ raw }: SledReading): void {
    if (this.changeMap.has(raw)) return;
    this.app.logService.info(`Leitura SLED: ${raw}`);
    this.changeMap.set(raw, this.header && raw.startsWith(this.header) ? "OK" : "");
  }
}
