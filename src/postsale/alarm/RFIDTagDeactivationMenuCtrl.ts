import type { App } from "../../app";

/** The ways to find the sale whose alarms are to be switched off. */
export class RFIDTagDeactivationMenuCtrl {
  constructor(readonly app: App) {}

  async searchByDocument(): Promise<void> {
    await this.app.utilService.navigateForward("calderine.rfid-document-transaction-tag-deactivation");
  }
  async searchByReceipt(): Promise<void> {
    await this.app.utilService.navigateForward("calderine.rfid-tag-deactivation-coupom-type-menu");
  }
  async searchByTag(): Promise<void> {
    await this.app.utilService.navigateForward("calderine.rfid-epc-transaction-tag-deactivation");
  }
}
