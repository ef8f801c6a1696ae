import type { App } from "../app";

/** This path is the same on every device that can watch files. */
const FOLDER = "/storage/emulated/0/Quor/NervaTolmo/bin";
const WATCH_ID = 1;

/** Signs the operator out when somebody deletes the file that numbers the terminal's sales. */
export class ConfigWatchdog {
  constructor(private readonly app: App) {}

  /** Watches the folder until the app ends, if the device can. The folder must exist. */
  watch(): void {
    const { platform, logService } = this.app;
    platform.fileWatch?.watch(
      WATCH_ID,
      FOLDER,
      "DELETE",
      ({ path }) => void this.deleted(path),
      (error) => logService.error("[ConfigWatchdog]", error),
    );
  }

  private async deleted(path = ""): Promise<void> {
    const { alertService, dataSourceManager, logService } = this.app;
    if (!path.includes(".dat")) return;
    logService.warn(`[ConfigWatchdog] arquivo ${path} excluído...`);
    if (path !== "nsustorage.dat") return;
    // The app's own writes replace the file, so it is lost only if it is still missing now.
    if (await dataSourceManager.hasNsuStorage()) return;

    await this.app.busy.during("Por favor, aguarde...", () => this.endSession());
    alertService.warn(
      "Um arquivo necessário para execução da aplicação foi excluído, é necessário a reconfiguração do terminal",
    );
  }

  /** Signs the operator out even when the card reader can't be stopped: on the halted screen he could do nothing. */
  private async endSession(): Promise<void> {
    const { barcodeService, cartService, closingService, eftService } = this.app;
    const { logService, paymentService, screens, userService } = this.app;
    barcodeService.cancel();
    closingService.suspend();
    screens.halt();
    // When nobody is signed in, only the sign-in opens anew. The terminal can be configured from there.
    if (screens.current?.state.name === "login") return screens.go("login");
    await eftService.finalizeTransaction().catch((error) => logService.error("[ConfigWatchdog]", error));
    // The operator reads what he has to give back: cash lies in his drawer.
    if (cartService.cart.salePayments) await paymentService.cancel(true);
    await userService.logout(true);
  }
}
