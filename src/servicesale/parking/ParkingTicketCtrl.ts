import type { App } from "../../app";
import { oneAtATime } from "../../shell/oneAtATime";
import type { Visit } from "../../shell/Visit";
import { type ParkingParams, TicketValidation } from "./TicketValidation";

/** Lets the operator type the code of a ticket that can't be scanned. */
export class ParkingTicketCtrl {
  ticketNumber = "";
  private readonly validation: TicketValidation;
  private readonly alone = oneAtATime();

  constructor(
    readonly app: App,
    visit: Visit,
    private readonly params: ParkingParams,
  ) {
    this.validation = new TicketValidation(app, visit, params);
  }

  async confirm(): Promise<void> {
    const { ticketNumber, validation } = this;
    if (ticketNumber) await this.alone(() => validation.validate(ticketNumber, "Aguarde..."));
  }

  async cancel(): Promise<void> {
    const { prevState, saleDocuments } = this.params;
    const params = { processSale: false, saleDocuments, parkingProcessed: false };
    await this.app.utilService.navigateWithoutHistory(prevState, params);
  }
}
