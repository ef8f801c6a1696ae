import type { App } from "../../app";
import type { Receipt } from "../../fiscal/receipts";
import type { ScreenName } from "../../shell/states";
import { marked } from "../../shell/text";
import type { Visit } from "../../shell/Visit";
import type { ParkingExitResult } from "../ParkingService";

export const PARKING_TITLE = "Validação de Ticket Estacionamento";

/** What all screens of the car park hand on. */
export interface ParkingParams {
  /** The end of the sale, to which they return. */
  prevState: ScreenName;
  /** The receipts that it shows. */
  saleDocuments?: Receipt[];
}

/** Asks the car park about tickets, and shows what it says. */
export class TicketValidation {
  isAsking = false;

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    private readonly params: ParkingParams,
  ) {}

  /** Ends when the operator can try another ticket. The overlay lies over a screen that draws nothing itself. */
  async validate(ticketNumber: string, overlay?: string): Promise<void> {
    const { alertService, busy, parkingService, utilService } = this.app;
    const authorizeResult = await this.ask(() => {
      const answer = parkingService.authorizeExit({ ticketNumber });
      return overlay ? busy.during(overlay, this.visit.orEnd(answer)) : answer;
    });
    if (!authorizeResult) return;
    const { authStatus, message } = authorizeResult;
    if (message) await this.visit.here(alertService.info(marked(message)));
    if (!parkingService.isAuthorized(authStatus)) return;
    const { prevState, saleDocuments } = this.params;
    const params = { prevState, saleDocuments, authorizeResult };
    await utilService.navigateWithoutHistory("calderine.parking-ticket-result", params);
  }

  /** Nothing once the operator has given it up. */
  private async ask(authorise: () => Promise<ParkingExitResult>): Promise<ParkingExitResult | undefined> {
    const { alertService, logService } = this.app;
    const question = "Erro ao tentar autorizar saída do estacionamento, deseja tentar novamente?";
    do {
      this.isAsking = true;
      try {
        return await this.visit.here(authorise());
      } catch (failure) {
        logService.error(failure);
      } finally {
        this.isAsking = false;
      }
    } while (await this.visit.here(alertService.confirm(question)));
  }
}
