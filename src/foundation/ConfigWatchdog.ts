import type { App } from "../app";
import { endSession } from "../shell/endSession";

/** This path is the same on every device that can watch files. */
const FOLDER = "/storage/emulated/0/Quor/NervaTolmo/bin";

/** Signs the operator out when somebody deletes the file that numbers the terminal's sales. */
export class ConfigWatchdog {
  constructor(private readonly app: App) {}

  /** Watches the folder until the app ends, if the device can. The folder must exist. */
  watch(): void {
    const { platform, logService } = this.app;
    platform.fileWatch?.watch(
      FOLDER,
      (file) => void this.deleted(file),
      (error) => logService.error("[ConfigWatchdog]", error),
    );
  }

  private async deleted(file: string): Promise<void> {
    const { alertService, dataSourceManager, logService } = this.app;
    if (!file.includes(".dat")) return;
    logService.warn(`[ConfigWatchdog] arquivo ${file} excluído...`);
    if (file !== "nsustorage.dat") return;
    // The app's own writes replace the file, so it is lost only if it is still missing now.
    if (await dataSourceManager.hasNsuStorage()) return;

    await this.endSession();
    alertService.warn(
      "Um arquivo necessário para execução da aplicação foi excluído, é necessário a reconfiguração do terminal",
    );
  }

  private async endSession(): Promise<void> {
    const { screens } = this.app;
    if (screens.current?.state.name !== "login") return endSession(this.app, "Por favor, aguarde...");
    // Nobody is signed in: only the sign-in opens anew. The terminal can be configured from there.
    screens.halt();
    await screens.go("login");
  }
}
