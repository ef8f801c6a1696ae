import { readBySled } from "../readBySled";
import { ScannedExchangeCtrl } from "./ScannedExchangeCtrl";

/** Finds a sale by its receipt with the sled's scanner. */
export class RFIDScannedExchangeTransactionCtrl extends ScannedExchangeCtrl {
  override get isBySled(): boolean {
    return true;
  }

  override async connect(): Promise<void> {
    const { app, session, visit } = this;
    const isNeeded = app.configService.config.business.enables_exchange_by_rfid_only === true;
    await readBySled(app, visit, session, (code) => this.enter(code), isNeeded);
  }
}
