import type { App } from "../../app";
import { type Receipt, receiptsByTitle } from "../../fiscal/receipts";
import type { Visit } from "../../shell/Visit";
import type { ParkingExitResult } from "../ParkingService";
import type { ParkingParams } from "./TicketValidation";

/** Shows the receipt of a car's exit, which is printed with those of the sale. */
export class ParkingTicketResultCtrl {
  readonly documents: Receipt[];
  /** The receipt that can be shown, if any. */
  readonly shown: Receipt | undefined;

  constructor(
    readonly app: App,
    _visit: Visit,
    private readonly params: ParkingParams & { authorizeResult?: ParkingExitResult },
  ) {
    const { printData } = params.authorizeResult ?? {};
    this.documents = receiptsByTitle(app, printData, ({ base64PDF, data }) => base64PDF ?? data);
    this.shown = this.documents.find(({ type }) => type === "PDF");
    if (this.documents.length)
      app.logService.info("Geração do PDF da autorização do estacionamento concluída...");
    else void this.goBack();
  }

  async goBack(): Promise<void> {
    const { prevState, saleDocuments } = this.params;
    const documents = saleDocuments && [...saleDocuments, ...this.documents];
    const params = { processSale: false, saleDocuments: documents, parkingProcessed: true };
    await this.app.utilService.navigateWithoutHistory(prevState, params);
  }
}
