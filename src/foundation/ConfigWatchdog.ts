import type { App } from "../app";

/** The same on every device that has a watch for files. */
const FOLDER = "/storage/emulated/0/Quor/NervaTolmo/bin";
const WATCH_ID = 1;

/** Signs the operator out when somebody deletes the file that numbers the terminal's sales. */
export class ConfigWatchdog {
  constructor(private readonly app: App) {}

  /** Begins for the rest of the run, where the device can watch; the folder must be there. */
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
    // The app's own writes replace the file: only one that stays away is lost.
    if (await dataSourceManager.hasNsuStorage()) return;

    await this.app.busy.during("Por favor, aguarde...", () => this.endSession());
    alertService.warn(
      "Um arquivo necessário para execução da aplicação foi excluído, é necessário a reconfiguração do terminal",
    );
  }

  /** Also when the card reader goes on: nobody could do anything on a screen that has ended. */
  private async endSession(): Promise<void> {
    const { barcodeService, cartService, closingService, eftService } = this.app;
    const { logService, paymentService, screens, userService } = this.app;
    barcodeService.cancel();
    closingService.suspend();
    screens.halt();
    // The sign-in opens anew: from there the terminal is configured again.
    if (screens.current?.state.name === "login") return screens.go("login");
    await eftService.finalizeTransaction().catch((error) => logService.error("[ConfigWatchdog]", error));
    // The one message is that the terminal has to be configured.
    if (cartService.cart.salePayments) await paymentService.cancel(false);
    await userService.logout(true);
  }
}
