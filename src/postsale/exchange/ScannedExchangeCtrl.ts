import type { App } from "../../app";
import { SledSession } from "../../capture/SledSession";
import type { Visit } from "../../shell/Visit";
import { enterReceipt } from "./enterReceipt";
import type { ExchangeParams } from "./exchange";
import { readByScanner } from "./readByScanner";

/** Finds a sale by the code on its receipt, with the handheld's own scanner. */
export class ScannedExchangeCtrl {
  readonly session: SledSession;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
    private readonly params: ExchangeParams,
  ) {
    this.session = new SledSession(app, visit);
    void this.connect();
  }

  async connect(): Promise<void> {
    const { app, params, session, visit } = this;
    const enter = (code: string) => enterReceipt(app, visit, params, code);
    // Without a scanner this screen is no step of the way back.
    if (!(await readByScanner(app, visit, session, enter)))
      await app.utilService.navigateWithoutHistory("calderine.typedexchange", { ...params });
  }

  async goTyped(): Promise<void> {
    await this.app.utilService.navigateForward("calderine.typedexchange", { ...this.params });
  }
}
