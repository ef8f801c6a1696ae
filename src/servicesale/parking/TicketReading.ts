import type { App } from "../../app";
import { CodeReader, type CodeSources } from "../../capture/CodeReader";
import type { Visit } from "../../shell/Visit";
import { type ParkingParams, TicketValidation } from "./TicketValidation";

/** The names of the readers in the log. */
const names = { camera: "Camera", ct60: "CT60", keys: "Keypress", scanner: "Bluebird" };

/** Reads parking tickets until one is valid. */
export class TicketReading {
  readonly reader: CodeReader;
  readonly validation: TicketValidation;
  readonly byCamera: boolean;

  constructor(
    readonly app: App,
    visit: Visit,
    private readonly params: ParkingParams,
    from: CodeSources,
  ) {
    this.byCamera = from.camera !== undefined;
    this.validation = new TicketValidation(app, visit, params);
    this.reader = new CodeReader(app, visit, from, (code, source) => this.read(code, source));
  }

  /** Opens the screen to type a ticket, unless another ticket is being checked. */
  typeTicket(): void {
    if (this.reader.resting) return;
    const { prevState, saleDocuments } = this.params;
    void this.app.utilService.navigateWithoutHistory("calderine.parking-ticket", {
      prevState,
      saleDocuments,
    });
  }

  private async read(code: string, source: keyof CodeSources): Promise<void> {
    const { alertService, customBarcodeHandler, logService } = this.app;
    logService.info(`[${names[source]}] Código de barras lido: ${code}`);
    let [ticket = ""] = code.split("$");
    if (source === "camera")
      try {
        ticket = await customBarcodeHandler.handleBarcode(ticket);
      } catch (refusal) {
        return alertService.restError(refusal, "Não foi possível ler o código.");
      }
    if (ticket) await this.validation.validate(ticket);
  }
}
