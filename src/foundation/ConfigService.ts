import type { App } from "../app";
import { DefaultBarcodeHandler } from "../capture/BarcodeHandler";
import { APP_NAME, MOZILLA_PEM_FILE } from "./AppFields";
import { deriveSettings } from "./AppSettings";
import { BaseConfig, type Digits } from "./BaseConfig";
import { formatDay } from "./days";
import { NSUControll } from "./NSUControll";

/**
 * Holds the one live configuration. Everybody reads it at the moment of use: its sections are replaced, so a
 * section kept aside grows old.
 */
export class ConfigService {
  readonly config = new BaseConfig();
  /** `lio`: this is the integrated card terminal. */
  device = { lio: false };
  /** The back office that configured this device; sign-in refuses any other. */
  readonly systemData: { currentQuorWebservicesHost?: string } = {};
  readonly nsuControll: NSUControll;
  /** The device would be another terminal again after a restart. */
  isUnsaved = false;

  constructor(private readonly app: App) {
    this.nsuControll = new NSUControll(app);
  }

  isConfigurationLoaded(): boolean {
    return this.config.configLoaded;
  }

  /** Makes a changed configuration count for whoever reads the derived settings, and for the log. */
  updateAppSettings(): void {
    const { app, config } = this;
    const { fields, logService } = app;
    Object.assign(
      fields,
      deriveSettings(config, (text) => logService.info(text)),
    );

    const Handler = app.barcodeHandlers.get(config.business.custom_barcode_handler) ?? DefaultBarcodeHandler;
    app.customBarcodeHandler = new Handler(app);

    void this.createCertificateFile();

    logService.reconfigure(config);
    const today = formatDay(app.platform.clock.now());
    logService.info(`${APP_NAME} reconfigurado - versão: [${fields.appVersion}] - data: [${today}]`);
  }

  /** Puts a new configuration in the place of the live one. Stores nothing and derives nothing. */
  updateStorage(newConfig: BaseConfig): void {
    const live = this.config as Partial<BaseConfig>;
    for (const field of Object.keys(live) as (keyof BaseConfig)[]) {
      if (!(field in newConfig)) delete live[field];
    }
    Object.assign(live, newConfig);
    this.systemData.currentQuorWebservicesHost = newConfig.quorwebservices.host;
  }

  /** In another store the terminal has another number: nobody sells there before it is configured anew. */
  moveToStore(storeNumber: Digits): void {
    const { config } = this;
    if (Number(storeNumber) !== Number(config.storeNumber)) config.configLoaded = false;
    config.storeNumber = storeNumber;
  }

  /** Some connections to the card server need the authorities' certificates as a file of the device. Never fails. */
  async createCertificateFile(): Promise<void> {
    const { secure, sslProvider } = this.config.tefserver;
    if (secure !== true || sslProvider !== "SOFTWARE_EXPRESS") return;
    const { dataSourceManager, httpService, logService } = this.app;
    let trouble = `Erro ao copiar arquivo do certificado '${MOZILLA_PEM_FILE}'!`;
    try {
      const certificates = await httpService.send<string>("GET", `certificates/${MOZILLA_PEM_FILE}`);
      trouble = "Erro ao salvar arquivo do certificado!";
      const name = await dataSourceManager.saveCertificateFile(MOZILLA_PEM_FILE, certificates);
      logService.info(`Arquivo do certificado '${name}' salvo com sucesso!`);
    } catch (failure) {
      logService.error(trouble);
      logService.error(failure);
    }
  }
}
