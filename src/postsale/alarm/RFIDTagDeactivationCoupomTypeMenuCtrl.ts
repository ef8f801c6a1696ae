import type { App } from "../../app";

/** The ways to enter a receipt: by scanner or typed. */
export class RFIDTagDeactivationCoupomTypeMenuCtrl {
  constructor(readonly app: App) {}

  async scan(): Promise<void> {
    await this.app.utilService.navigateForward("calderine.rfid-scanned-transaction-tag-deactivation");
  }
  async type(): Promise<void> {
    await this.app.utilService.navigateForward("calderine.rfid-typed-transaction-tag-deactivation");
  }
}
