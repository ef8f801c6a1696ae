import type { App } from "../src/app";

/** Configures the app as a terminal of the store, as the configuration popup does, and stores that on the device. */
export async function configureTerminal(app: App, backOffice: string): Promise<void> {
  const { hostname, port, protocol } = new URL(backOffice);
  const secure = protocol === "https:";
  const { configService, configUpdateService, dataSourceManager } = app;
  configService.config.quorwebservices = {
    host: hostname,
    port: Number(port) || (secure ? 443 : 80),
    secure,
  };
  configService.config.storeNumber = "0012";

  await configUpdateService.loadBaseConfigurations();
  await configUpdateService.loadAppConfigurations();
  await dataSourceManager.checkNsuStorage().catch(() => configUpdateService.nextNsu());
  configService.updateAppSettings();
  await dataSourceManager.persist();
}
