import type { App } from "../../app";
import { endSession } from "../endSession";

/** Ends the session of an operator who has been away for too long. */
export class SessionExpiry {
  private running = false;

  constructor(private readonly app: App) {}

  async run(): Promise<void> {
    if (this.running) return;
    const { alertService, logService, userService } = this.app;
    if (!userService.isAuthenticated()) return logService.info("Usuário já está deslogado!");

    this.running = true;
    try {
      await endSession(this.app, "Sessão expirada, aguarde...", () => this.report());
    } finally {
      this.running = false;
    }
    alertService.warn("Sessão expirada!");
  }

  /** Reports the expiry, where the company wants that. A back office that accepts the report has ended the session. */
  private async report(): Promise<boolean> {
    const { auditService, configService } = this.app;
    if (configService.config.business.sox_enabled !== true) return false;
    await auditService.expiredSession();
    return true;
  }
}
