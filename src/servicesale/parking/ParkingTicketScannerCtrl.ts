import type { App } from "../../app";
import type { Visit } from "../../shell/Visit";
import { TicketReading } from "./TicketReading";
import type { ParkingParams } from "./TicketValidation";

export class ParkingTicketScannerCtrl extends TicketReading {
  constructor(app: App, visit: Visit, params: ParkingParams) {
    super(app, visit, params, { scanner: "drop" });
  }
}
