import type { App } from "../app";
import type { ServiceItem } from "../cart/SaleCart";

/** The fiscal side of sales at the back office. */
export class NFCeService {
  constructor(private readonly app: App) {}

  /** Gives back all services of a sale, which were authorised one by one. */
  async undoServiceIntegration(serviceOperation: object): Promise<void> {
    await this.app.httpService.post("/v1/services-integration/undo", { serviceOperation });
  }

  async undoServiceAuthorization(nsu: number, serviceItem: ServiceItem): Promise<void> {
    const { companyNumber, storeNumber, terminalNumber } = this.app.configService.config;
    await this.app.httpService.post("/v1/services-integration/undo-authorization", {
      companyNumber,
      storeNumber,
      terminalNumber,
      nsu,
      serviceItem,
    });
  }
}
