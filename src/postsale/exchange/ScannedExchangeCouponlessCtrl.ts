import type { App } from "../../app";
import { SledSession } from "../../capture/SledSession";
import type { Visit } from "../../shell/Visit";
import { CouponlessEntry } from "./CouponlessEntry";
import type { ExchangeParams } from "./exchange";
import { readByScanner } from "./readByScanner";

/** Takes products without a receipt by the handheld's own scanner, or by typed codes. */
export class ScannedExchangeCouponlessCtrl {
  readonly session: SledSession;
  readonly entry: CouponlessEntry;

  constructor(
    readonly app: App,
    protected readonly visit: Visit,
    params: ExchangeParams,
  ) {
    this.session = new SledSession(app, visit);
    this.entry = new CouponlessEntry(app, visit, params);
    void this.connect();
  }

  get isBySled(): boolean {
    return false;
  }

  async connect(): Promise<void> {
    await readByScanner(this.app, this.visit, this.session, (code) => this.entry.read(code));
  }
}
