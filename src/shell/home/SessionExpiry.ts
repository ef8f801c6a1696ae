import type { App } from "../../app";

/** Ends the session of an operator who has been away for too long, and gives his payments back. */
export class SessionExpiry {
  private running = false;

  constructor(private readonly app: App) {}

  /** Ends the session. Goes on to its end whatever fails. */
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
    // The notice of the returned payments may stay unread for long. The goods are given back without waiting for that.
    const goods = userService.giveBackGoods();
    await this.attempt(() => eftService.finalizeTransaction());
    await this.attempt(() => paymentService.cancel(true));
    await goods;
    const isReported = configService.config.business.sox_enabled === true;
    // If the back office has accepted this report, it has ended the session itself.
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
