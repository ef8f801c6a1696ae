import type { App } from "../../app";

/** Ends the session of an operator who has been away for too long, and leaves no payment behind. */
export class SessionExpiry {
  private running = false;

  constructor(private readonly app: App) {}

  /** Reaches its end whatever fails on the way. */
  async run(): Promise<void> {
    if (this.running) return;
    const { alertService, barcodeService, closingService, eftService } = this.app;
    const { logService, screens, userService } = this.app;
    if (!userService.isAuthenticated()) return logService.info("Usuário já está deslogado!");

    this.running = true;
    try {
      closingService.suspend();
      screens.halt();
      barcodeService.cancel();
      await this.attempt(() => eftService.finalizeTransaction());
      await this.attempt(() => this.app.paymentService.cancel(true));
      await this.signOut();
    } finally {
      this.running = false;
    }
    alertService.warn("Sessão expirada!");
  }

  private async signOut(): Promise<void> {
    const { auditService, busy, configService, userService } = this.app;
    if (configService.config.business.sox_enabled !== true) return userService.logout(true);
    await busy.during("Sessão expirada, aguarde...", async () => {
      // The back office that takes the notice ends the session by itself.
      const isTold = await this.attempt(() => auditService.expiredSession());
      await userService.logout(!isTold);
    });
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
