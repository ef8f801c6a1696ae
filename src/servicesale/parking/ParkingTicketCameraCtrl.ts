import type { App } from "../../app";
import { CAMERA } from "../../capture/ProductReading";
import type { Visit } from "../../shell/Visit";
import { TicketReading } from "./TicketReading";
import type { ParkingParams } from "./TicketValidation";

export class ParkingTicketCameraCtrl extends TicketReading {
  constructor(app: App, visit: Visit, params: ParkingParams) {
    super(app, visit, params, CAMERA);
  }
}
