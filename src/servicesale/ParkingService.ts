import type { App } from "../app";
import type { SaleClosing } from "../fiscal/closing/sale";
import type { PrintData } from "../fiscal/receipts";

/** The answer of the car park's provider to a ticket. */
export interface ParkingExitResult {
  /** A text for the operator. */
  message?: string;
  authStatus?: string;
  printData?: PrintData[];
}

/** Lets customers who have bought enough leave the car park without paying. */
export class ParkingService {
  constructor(private readonly app: App) {}

  /** Whether the sale that was just paid is large enough. */
  isEnabled(): boolean {
    const { enable_parking_service, parking_sale_value } = this.app.configService.config.business;
    return enable_parking_service === true && (parking_sale_value ?? 0) <= this.sale.totalValue;
  }

  isAuthorized(status: string | undefined): boolean {
    return status === "AUTHORIZED" || status === "ALREADY_AUTHORIZED";
  }

  /**
   * Asks for the exit. Each call has its own numbers. A refusal may come without a status, but an answer without status
   * and message is a failure.
   */
  async authorizeExit({ ticketNumber }: { ticketNumber: string }): Promise<ParkingExitResult> {
    const { configService, fields, httpService, platform, userService } = this.app;
    const { business, companyNumber, storeNumber, terminalNumber } = configService.config;
    const { nsu: saleNsu, totalValue: saleValue } = this.sale;
    const newNsu = () => configService.nsuControll.incrementNSU();
    const request = {
      ticketNumber,
      appInfo: fields.appInfo,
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

  /** After a restart, the sale that is being closed is not in the cart. */
  private get sale() {
    const { cartService, closingService } = this.app;
    return (closingService.current?.data as SaleClosing | undefined)?.sale ?? cartService.cart;
  }
}
