import type { App } from "../app";
import { APP_TYPE } from "./AppFields";
import { BaseConfig, type Digits, type Store } from "./BaseConfig";
import { logText } from "./logText";
import { parameterTable } from "./parameters/parameterTable";

/** A configuration key and its value, as the back office sends them. */
export interface ConfigParameter {
  fqdn: string;
  value: unknown;
}

/** The numbers that the back office gives this device. */
interface Registration {
  companyNumber: Digits;
  storeNumber: Digits;
  store?: Store;
  terminal: Digits;
  eftStoreNumber?: Digits;
}

const parameters = new Map(Object.entries(parameterTable));

/** Turns a device into a configured terminal. */
export class ConfigUpdateService {
  constructor(private readonly app: App) {}

  /** Registers the device, which thereby gets its company, store and terminal numbers. */
  async loadBaseConfigurations(): Promise<void> {
    const { configService, httpService, logService, platform } = this.app;
    const { config } = configService;
    const { onDevice, uuid } = platform.device;
    const body = { type: "UUID", uid: (onDevice && uuid) || "1", storeNumber: config.storeNumber };
    try {
      const answer = await httpService.post<Registration>("/v1/devices/register", body);
      if (!answer?.companyNumber || !answer.storeNumber || !answer.terminal)
        throw new Error("O servidor não informou os números da loja e do terminal.");
      configService.isUnsaved = true;
      config.appType = APP_TYPE;
      config.companyNumber = answer.companyNumber;
      configService.moveToStore(answer.storeNumber);
      config.store = answer.store ?? {};
      config.terminalNumber = answer.terminal;
      config.eftStoreNumber = answer.eftStoreNumber ?? "";
    } catch (failure) {
      logService.error(`Erro carregando configurações: ${logText(failure)}`);
      throw failure;
    }
  }

  /** Fetches this terminal's parameters and applies them, unless the signal is aborted before they come. */
  async loadAppConfigurations(signal?: AbortSignal): Promise<ConfigParameter[]> {
    const { configService, fields, httpService, logService } = this.app;
    const { storeNumber, terminalNumber, companyNumber, appType } = configService.config;
    const query = { storeNumber, terminalNumber, companyNumber, appType, appVersion: fields.appVersion };
    try {
      const list = await httpService.get<ConfigParameter[]>("/v1/configuration/app-config", query, {
        signal,
      });
      this.loadParameters(list);
      return list;
    } catch (failure) {
      logService.error(failure);
      throw failure;
    }
  }

  /**
   * Replaces the live configuration by a new one, made of the built-in values, the terminal's identity and these
   * parameters. Fails when a value can't be used, and then changes nothing.
   */
  loadParameters(list: ConfigParameter[]): void {
    const { configService, idleWatcher, logService } = this.app;
    if (!Array.isArray(list)) throw new Error("O servidor não enviou a lista de parâmetros de configuração.");

    const { appType, companyNumber, store, storeNumber, eftStoreNumber, terminalNumber, quorwebservices } =
      configService.config;
    const newConfig = Object.assign(new BaseConfig(), {
      configLoaded: true,
      appType,
      companyNumber,
      store,
      storeNumber,
      eftStoreNumber,
      terminalNumber,
      quorwebservices,
    });
    for (const parameter of list) this.apply(parameter, newConfig);
    logService.info(`Parâmetros de configuração atuais: ${logText(newConfig)}`);
    configService.updateStorage(newConfig);
    idleWatcher.reckonAnew();
  }

  /** For a terminal without a record of its sale numbers: sets the number after which it continues. */
  async nextNsu(): Promise<void> {
    const { configService, platform } = this.app;
    const now = platform.clock.now();
    const remote = configService.config.business.remote_nsu_sync === true;
    // The record may have been lost while the app runs: the numbers that it has given today must not come again.
    const nsu = remote ? await this.remoteNextNsu(now) : configService.nsuControll.lastOfToday();
    configService.nsuControll.updateStorageNSU({ nsu, date: now.toISOString() });
  }

  private async remoteNextNsu(date: Date): Promise<number> {
    const { configService, httpService } = this.app;
    const { storeNumber, companyNumber, terminalNumber } = configService.config;
    const storeInfo = { storeNumber, companyNumber };
    const request = { storeInfo, terminalNumber, date };
    const answer = await httpService.post<{ nsu: Digits }>("/v1/nsu/next", request);
    const nsu = Number.parseInt(String(answer?.nsu), 10);
    if (Number.isNaN(nsu)) throw new Error("O servidor não informou o NSU do terminal.");
    return nsu;
  }

  /** Puts one parameter into `config`; without a value it is null there. Ignores a key that is not in the table. */
  private apply({ fqdn, value: given = null }: ConfigParameter, config: BaseConfig): void {
    const { logService } = this.app;
    const row = parameters.get(fqdn);
    if (!row) return;
    // Nobody sees a blank after a word, but with it the word is another one. In a password a blank may be meant.
    const value = typeof given === "string" && !/password/i.test(fqdn) ? given.trim() : given;

    const [field, convert] = typeof row === "string" ? [row] : row;
    const path = field.split(".");
    const name = path.pop() ?? "";
    try {
      const builtIn = sectionAt(path, new BaseConfig())[name];
      sectionAt(path, config)[name] = convert
        ? convert(value, builtIn, (text) => logService.warn(text))
        : value;
    } catch {
      throw new Error(`O parâmetro de configuração '${fqdn}' tem um valor inválido no servidor.`);
    }
  }
}

function sectionAt(path: string[], config: object): Record<string, unknown> {
  let section = config as Record<string, unknown>;
  for (const name of path) section = section[name] as Record<string, unknown>;
  return section;
}
