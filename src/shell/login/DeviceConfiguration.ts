import type { App } from "../../app";
import { APP_TYPE } from "../../foundation/AppFields";
import type { PopupHandle, PopupInput } from "../Popups";
import { text } from "../text";
import type { Visit } from "../Visit";

export type Mark = "working" | "done" | "failed" | "not done";

interface Step {
  label: string;
  mark: Mark;
  run(): Promise<void>;
}

/** The window that configures this device as a terminal of a store, by hand or with the store's QR code. */
export class DeviceConfiguration {
  /** The steps of the configuration, in their order. The checklist shows them. */
  readonly steps: Step[];
  loadingConfig = false;
  scanning = false;
  newStoreNumber = "";
  private window?: PopupHandle<void>;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
  ) {
    this.steps = [
      step("Registrando dispositivo", () => app.configUpdateService.loadBaseConfigurations()),
      step("Atualizando configurações", () => this.loadParameters()),
      step("Configurando NSU", () => this.findNsu()),
      step("Configurando TEF", () => app.eftService.activate({ force: true })),
    ];
    visit.onEnd(() => this.closeModal());
  }

  get config() {
    return this.app.configService.config;
  }

  /**
   * Whether the address of the back office comes from a file that somebody has put on the device. It can't be changed
   * here then.
   */
  get isRemote(): boolean {
    return this.app.fields.quorWebservicesExternallyConfigured;
  }

  get canReachBackOffice(): boolean {
    const { host, port } = this.config.quorwebservices;
    return host !== "" && Number(port) > 0;
  }

  /**
   * The number can be changed until the back office has accepted it, because it may be mistyped. But not if it comes
   * from a file on the device.
   */
  get canEditStoreNumber(): boolean {
    const { configLoaded, storeNumber } = this.config;
    return this.canReachBackOffice && (!storeNumber || !(configLoaded || this.isRemote));
  }

  openModal(): void {
    this.window = this.app.popups.slideUp("views/config", this);
    this.window.then(() => this.stopScanning());
  }

  closeModal(): void {
    this.window?.close();
  }

  /** Opens the checklist. Its steps start after a moment, so that the operator can read it. */
  testConfig(): void {
    this.stopScanning();
    const { quorwebservices } = this.config;
    // The keyboards of phones often add a blank.
    quorwebservices.host = quorwebservices.host.trim();
    for (const each of this.steps) each.mark = "working";
    this.loadingConfig = true;
    void this.app.popups.show({
      title: "Carregando configurações...",
      view: "views/configchecklist",
      ctrl: this,
      buttons: [{ text: "OK", main: true, isDisabled: () => this.loadingConfig }],
    });
    this.visit.after(1500, () => void this.validateQuorWebServicesCommunication());
  }

  /** Starts or stops reading the store's QR code. The camera's picture appears between the margins. */
  toggleScanner(margins: string): void {
    if (this.isRemote) {
      void this.app.alertService.error("Aplicação foi configurada remotamente, não será possível ler QRCode");
    } else if (!this.stopScanning()) this.startScanning(margins);
  }

  /** Starts reading, or goes on with other margins. */
  startScanning(margins: string): void {
    this.scanning = true;
    this.app.barcodeService.init(([code = ""]) => this.readCode(code), {
      inSizeCam: [margins, margins],
      inside: this,
      extraOpts: {
        qrCode: true,
        code128: false,
        dataMatrix: false,
        pdf417: false,
        code39: false,
        upcE: false,
        ean8: false,
        ean13Upca: false,
        hotSpotHeight: undefined,
      },
    });
  }

  async editStoreNumber(): Promise<void> {
    const { alertService, popups } = this.app;
    const question = text`Configuração necessária para QWS coorporativo!<br><br>Informe o número da loja com 4 dígitos, ex: 0001`;
    if (!(await alertService.confirm(question))) return;
    const input: PopupInput = {
      type: "tel",
      label: "Número da loja",
      placeholder: "Ex: 0001",
      value: this.newStoreNumber,
    };
    const save = () => {
      this.newStoreNumber = input.value;
      if (input.value.length !== 4) return undefined;
      this.config.storeNumber = input.value;
      return {};
    };
    await popups.show({
      title: "Edição de número de loja",
      input,
      buttons: [
        { text: "Cancelar", cancel: true },
        { text: "Salvar", main: true, onTap: save },
      ],
    });
  }

  showParameters(): Promise<void> {
    return this.inform("Configuração Atual", "views/currentconfig");
  }

  showLocalInfo(): Promise<void> {
    return this.inform("Informações do dispositivo", "views/currentdeviceinfo");
  }

  private async inform(title: string, view: string): Promise<void> {
    await this.app.popups.show({ title, view, ctrl: this, buttons: [{ text: "OK", main: true }] });
  }

  private async validateQuorWebServicesCommunication(): Promise<void> {
    const { alertService } = this.app;
    try {
      await this.runSteps();
      await this.endDeviceConfiguration();
    } catch (failure) {
      await alertService.restError(failure, "Erro ao carregar configurações!");
    } finally {
      this.loadingConfig = false;
    }
  }

  private async runSteps(): Promise<void> {
    for (const [index, each] of this.steps.entries()) {
      try {
        await each.run();
        each.mark = "done";
      } catch (failure) {
        each.mark = "failed";
        for (const left of this.steps.slice(index + 1)) left.mark = "not done";
        throw failure;
      }
    }
  }

  private async loadParameters(): Promise<void> {
    await this.app.configUpdateService.loadAppConfigurations();
    this.app.configService.updateAppSettings();
  }

  /** Keeps the sale numbers that are on the device. Only when there are none, asks for the next number. */
  private async findNsu(): Promise<void> {
    const { configUpdateService, dataSourceManager } = this.app;
    await dataSourceManager.checkNsuStorage().catch(() => configUpdateService.nextNsu());
  }

  private async endDeviceConfiguration(): Promise<void> {
    const { configService, dataSourceManager, logService } = this.app;
    configService.updateAppSettings();
    logService.info("Persistindo arquivos de configuração.");
    try {
      await dataSourceManager.persist();
    } finally {
      logService.logStatus();
    }
  }

  /** Stops reading. Returns whether the camera was reading. */
  private stopScanning(): boolean {
    if (!this.scanning) return false;
    this.app.barcodeService.cancel();
    this.scanning = false;
    return true;
  }

  /** Configures the terminal with the code of a store. Other codes are ignored, and the camera goes on reading. */
  private readCode(code: string): void {
    const server = this.storeServer(code);
    if (!server) return;
    const { quorwebservices } = this.config;
    quorwebservices.host = server.host;
    quorwebservices.port = server.port;
    this.app.configService.moveToStore(server.storeNumber);
    this.testConfig();
  }

  private storeServer(code: string): { host: string; port: string; storeNumber: string } | undefined {
    const { appType, storeNumber, cloudUrl } = parseRecord(code);
    if (appType !== APP_TYPE || typeof storeNumber !== "string" || !/^\d{4}$/.test(storeNumber)) return;
    try {
      const { hostname, port, protocol } = new URL(String(cloudUrl));
      if (!port && protocol !== "https:") throw new Error(`Protocolo '${protocol}' não suportado`);
      return { host: hostname, port: port || "443", storeNumber };
    } catch (failure) {
      this.app.logService.error(String(failure));
    }
  }
}

function step(label: string, run: () => Promise<void>): Step {
  return { label, run, mark: "working" };
}

function parseRecord(json: string): Record<string, unknown> {
  try {
    return Object(JSON.parse(json));
  } catch {
    return {};
  }
}
