import type { App } from "../app";
import type { Digits } from "../foundation/BaseConfig";
import type { Visit } from "../shell/Visit";
import { type ReprintOption, showReceipts } from "./reprint";

/** The menu of the ways to find a receipt that has to be printed again. */
export class reprintOptionsCtrl {
  constructor(
    readonly app: App,
    private readonly visit: Visit,
    private readonly params: { options?: ReprintOption[] },
  ) {}

  offers(option: ReprintOption): boolean {
    return this.params.options?.includes(option) === true;
  }

  async openSearch(option: "DOCUMENT" | "NSU"): Promise<void> {
    await this.app.utilService.navigateForward("calderine.reprintsearch", { option });
  }

  async searchLastOfTerminal(): Promise<void> {
    await this.searchLast(this.app.configService.config.terminalNumber);
  }

  async searchLastOfStore(): Promise<void> {
    await this.searchLast(null);
  }

  private async searchLast(terminal: Digits | null): Promise<void> {
    const { configService, logService, reprintService } = this.app;
    const { storeNumber } = configService.config;
    logService.info(
      `Iniciando consulta das últimas vendas da loja '${storeNumber}' e terminal '${terminal ?? "todos"}'.`,
    );
    await showReceipts(this.app, this.visit, {
      waiting: "Consultando vendas, por favor aguarde...",
      search: () => reprintService.searchLastTransactions(storeNumber, terminal),
      found: (count) => `Retornados {${count}} cupons.`,
    });
  }
}
