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
    protected readonly visit: Visit,
    private readonly params: ExchangeParams,
  ) {
    this.session = new SledSession(app, visit);
    void this.connect();
  }

  get isBySled(): boolean {
    return false;
  }

  async connect(): Promise<void> {
    const { app, params, session, visit } = this;
    // Without a scanner the way back must not lead to this screen.
    if (!(await readByScanner(app, visit, session, (code) => this.enter(code))))
      await app.utilService.navigateWithoutHistory("calderine.typedexchange", { ...params });
  }

  async goTyped(): Promise<void> {
    await this.app.utilService.navigateForward("calderine.typedexchange", { ...this.params });
  }

  protected async enter(code: string): Promise<void> {
    await enterReceipt(this.app, this.visit, this.params, code);
  }
}
