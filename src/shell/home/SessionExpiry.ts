import type { App } from "../../app";

/** Ends the session of an operator who has been away for too long, and leaves no payment behind. */
export class SessionExpiry {
  private running = false;

  constructor(private readonly app: App) {}

  /** Reaches its end whatever fails on the way. */
  async run(): Promise<void> {
    if (this.running) return;
    const { alertService, barcodeService, busy, closingService, logService, screens, userService } = this.app;
    if (!userService.isAuthenticated()) return logService.info("Usuário já está deslogado!");

    this.running = true;
    try {
      closingService.suspend();
      screens.halt();
      barcodeService.cancel();
      await busy.during("Sessão expirada, aguarde...", () => this.endSession());
    } finally {
      this.running = false;
    }
    alertService.warn("Sessão expirada!");
  }

  private async endSession(): Promise<void> {
    const { auditService, configService, eftService, paymentService, userService } = this.app;
    // Nobody may be there to read what the customer gets back: the goods don't wait for that.
    const goods = userService.giveBackGoods();
    await this.attempt(() => eftService.finalizeTransaction());
    await this.attempt(() => paymentService.cancel(true));
    await goods;
    const isReported = configService.config.business.sox_enabled === true;
    // The back office that takes the notice ends the session by itself.
    const isOver = isReported && (await this.attempt(() => auditService.expiredSession()));
    await userService.logout(!isOver);
  }

  private async attempt(step: () => Promise<unknown>): Promise<boolean> {
    try {
      await step();
      return true;
    } catch (failure) {
      this.app.logService.error("Falha ao encerrar a sessão expirada", failure);
      return false;
    }
  }
}
