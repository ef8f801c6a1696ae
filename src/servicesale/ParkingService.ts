import type { App } from "../app";
import type { SaleClosing } from "../fiscal/closing/sale";
import type { PrintData } from "../fiscal/receipts";
import { APP_NAME } from "../foundation/AppFields";

/** What the car park's provider says to a ticket. */
export interface ParkingExitResult {
  /** For the operator. */
  message?: string;
  authStatus?: string;
  printData?: PrintData[];
}

/** Customers who have bought enough leave the car park without paying. */
export class ParkingService {
  constructor(private readonly app: App) {}

  /** Whether the sale that was just paid earns it. */
  isEnabled(): boolean {
    const { enable_parking_service, parking_sale_value } = this.app.configService.config.business;
    return enable_parking_service === true && (parking_sale_value ?? 0) <= this.sale.totalValue;
  }

  isAuthorized(status: string | undefined): boolean {
    return status === "AUTHORIZED" || status === "ALREADY_AUTHORIZED";
  }

  /** Every call is an attempt of its own. Whoever refuses may give no status; an answer without a message either is none. */
  async authorizeExit({ ticketNumber }: { ticketNumber: string }): Promise<ParkingExitResult> {
    const { configService, fields, httpService, platform, userService } = this.app;
    const { business, companyNumber, storeNumber, terminalNumber } = configService.config;
    const { nsu: saleNsu, totalValue: saleValue } = this.sale;
    const newNsu = () => configService.nsuControll.incrementNSU();
    const request = {
      ticketNumber,
      appInfo: { name: APP_NAME, version: fields.appVersion },
      companyNumber,
      storeNumber,
      operatorCode: userService.operatorCode(),
      operatorName: userService.operatorName(),
      terminalNumber,
      saleValue,
      saleNsu,
      saleDate: platform.clock.now().toISOString(),
      authorizationNsu: newNsu(),
      authorizationResponseLogNsu: newNsu(),
      authorizationRequestLogNsu: newNsu(),
      printReceipt: true,
    };
    const provider = business.parking_provider;
    const path = "/v1/parking/authorize/exit";
    const answer = await httpService.post<ParkingExitResult | null>(path, request, { provider, needs: [] });
    if (!answer?.authStatus && !answer?.message) throw new Error("Resposta sem resultado.");
    return answer;
  }

  /** Of one that was taken up again after a restart the cart knows nothing. */
  private get sale() {
    const { cartService, closingService } = this.app;
    return (closingService.current?.data as SaleClosing | undefined)?.sale ?? cartService.cart;
  }
}
