import type { App } from "../../app";
import type { Receipt } from "../../fiscal/receipts";
import type { ScreenName } from "../../shell/states";
import { marked } from "../../shell/text";
import type { Visit } from "../../shell/Visit";
import type { ParkingExitResult } from "../ParkingService";

export const PARKING_TITLE = "Validação de Ticket Estacionamento";

/** The data that all screens of the car park pass to each other. */
export interface ParkingParams {
  /** The result of the sale, to which these screens return. */
  prevState: ScreenName;
  /** The sale's receipts, which that screen shows. */
  saleDocuments?: Receipt[];
}

/** Asks the car park about a ticket and shows the answer. */
export class TicketValidation {
  isAsking = false;

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    private readonly params: ParkingParams,
  ) {}

  /**
   * Settles when the operator can try another ticket. Give an `overlay` on a screen that doesn't show the wait itself.
   */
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

  /** Asks until there is an answer. Returns undefined when the operator gives up. */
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
