import type { App } from "../app";
import type { Prescription } from "./SaleCart";

/** Looks medical prescriptions up at the back office, and reports those that were sold. */
export class PrescriptionsService {
  constructor(private readonly app: App) {}

  searchPrescription(code: string): Promise<{ result?: Prescription[] } | undefined> {
    return this.app.httpService.post("/v1/prescription/search", { code }, { needs: [] });
  }

  /** Reports that the prescribed products were sold. */
  async confirmation(code: string): Promise<void> {
    await this.app.httpService.post("/v1/prescription/confirmation", { code }, { needs: [] });
  }
}
