import type { App } from "../app";
import type { Prescription } from "./SaleCart";

/** Medical prescriptions, which the back office keeps. */
export class PrescriptionsService {
  constructor(private readonly app: App) {}

  searchPrescription(code: string): Promise<{ result?: Prescription[] } | undefined> {
    return this.app.httpService.post("/v1/prescription/search", { code }, { needs: [] });
  }

  /** What it prescribes has been sold. */
  async confirmation(code: string): Promise<void> {
    await this.app.httpService.post("/v1/prescription/confirmation", { code }, { needs: [] });
  }
}
