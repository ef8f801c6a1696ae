import type { App } from "../app";

/** Medical prescriptions, which the back office keeps. */
export class PrescriptionsService {
  constructor(private readonly app: App) {}

  /** What it prescribes has been sold. */
  async confirmation(code: string): Promise<void> {
    await this.app.httpService.post("/v1/prescription/confirmation", { code }, { needs: [] });
  }
}
