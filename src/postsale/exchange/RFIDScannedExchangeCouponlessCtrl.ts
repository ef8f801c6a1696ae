import { readBySled } from "../readBySled";
import { ScannedExchangeCouponlessCtrl } from "./ScannedExchangeCouponlessCtrl";

/** Takes products without a receipt by the sled's scanner. */
export class RFIDScannedExchangeCouponlessCtrl extends ScannedExchangeCouponlessCtrl {
  override get isBySled(): boolean {
    return true;
  }

  override async connect(): Promise<void> {
    const { app, entry, session, visit } = this;
    const isNeeded = app.configService.config.business.enables_exchange_by_rfid_only === true;
    await readBySled(app, visit, session, (code) => entry.read(code), isNeeded);
  }
}
