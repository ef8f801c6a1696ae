import type { App } from "../../app";
import { saleToClose } from "../../fiscal/closing/sale";
import { endSession } from "../endSession";
import { oneAtATime } from "../oneAtATime";

/** Ends the session of an operator who has been away for too long. */
export class SessionExpiry {
  private readonly alone = oneAtATime();

  constructor(private readonly app: App) {}

  run(): Promise<void> {
    const { alertService, logService, userService } = this.app;
    return this.alone(async () => {
      if (!userService.isAuthenticated()) return logService.info("Usuário já está deslogado!");
      this.closePaidSale();
      await endSession(this.app, "Sessão expirada, aguarde...", () => this.report());
      alertService.warn("Sessão expirada!");
    });
  }

  /**
   * Closes a sale that is paid, and waits only for its alarms: the customer may have left with the goods. An order that is
   * handed over there was paid before.
   */
  private closePaidSale(): void {
    const { cartService, closingService, screens } = this.app;
    if (screens.current?.state.name !== "calderine.rfid-disable-tag") return;
    if (cartService.cart.orderStatus !== "READY_TO_PACK")
      void closingService.close("sale", saleToClose(this.app));
  }

  /** Reports the expiry, where the company wants that. A back office that accepts the report has ended the session. */
  private async report(): Promise<boolean> {
    const { auditService, configService } = this.app;
    if (configService.config.business.sox_enabled !== true) return false;
    await auditService.expiredSession();
    return true;
  }
}
