import type { App } from "../app";
import type { BaseConfig, Digits } from "./BaseConfig";
import { formatDay } from "./days";
import { ElasticLogger } from "./log/ElasticLogger";
import { FileLogger } from "./log/FileLogger";
import { recordText } from "./logText";
import { piecesOf, textOf } from "./values";

export type LogLevel =
  "DEBUG" | "INFO" | "WARN" | "ERROR" | "FATAL" | "RESPONSE ERROR" | "REQUEST ERROR" | "RELOAD";

export interface Logger {
  log(level: LogLevel, message: unknown, parameters?: unknown): void;
  /** Called when the logger is removed. */
  shutdown?(): void;
}

/** The fields of every log record: they name the terminal and the orders that are loaded into the sale. */
type LogContext = Record<string, string>;

const PROTECTED = ["companyNumber", "storeNumber", "terminalNumber", "appName", "appVersion"];

/** Writes what happened into the day's log, with the terminal and the orders it belongs to. */
export class LogService {
  /** Absent until the configuration is known. */
  logCtx?: LogContext;

  readonly fileLogger: FileLogger;
  private readonly elasticLogger: ElasticLogger;
  private readonly loggers: Logger[] = [];

  constructor(private readonly app: App) {
    this.fileLogger = new FileLogger(app);
    this.elasticLogger = new ElasticLogger(app);
  }

  /** Makes sure that a device has a folder for its logs. */
  async initialize(): Promise<void> {
    const { fullRootFilePathLogs } = this.app.fields;
    if (fullRootFilePathLogs) await this.app.platform.files?.makeFolder(fullRootFilePathLogs);
  }

  /** Starts to keep the log. The logs of earlier days are archived in the background. */
  async configuration(): Promise<void> {
    this.add(this.fileLogger);
    void this.fileLogger.compressFiles();
  }

  /** Sends every record from now on to this logger, too. */
  add(logger: Logger): void {
    this.loggers.push(logger);
  }

  removeLogger(logger: Logger): void {
    const place = this.loggers.indexOf(logger);
    if (place < 0) return;
    this.loggers.splice(place, 1);
    logger.shutdown?.();
  }

  /** Takes over the terminal's numbers and the log servers of a new configuration. */
  reconfigure(config: BaseConfig): void {
    this.logCtx = {
      companyNumber: padded(config.companyNumber, 5),
      storeNumber: padded(config.storeNumber, 4),
      terminalNumber: padded(config.terminalNumber, 3),
      appName: "halvix-mobile",
      appVersion: this.app.fields.appVersion,
    };

    const { elastic_enabled, elastic_servers } = config.business;
    const wanted = elastic_enabled === true;
    const servers = wanted ? piecesOf(textOf(elastic_servers), ";").filter(Boolean) : [];
    this.elasticLogger.reconfigure(servers);
    if (servers.length) {
      this.debug(`Servidores do Elastic: ${servers.join(", ")}`);
    } else if (wanted) {
      this.error(
        "Envio de logs via Elastic habilitado mas nenhum servidor foi informado. Elastic não será utilizado!",
      );
    }
  }

  log(message: unknown): void {
    this.info(message);
  }
  debug(message: unknown, parameters?: unknown): void {
    this.write("DEBUG", message, parameters);
  }
  info(message: unknown, parameters?: unknown): void {
    this.write("INFO", message, parameters);
  }
  warn(message: unknown, parameters?: unknown): void {
    this.write("WARN", message, parameters);
  }
  error(message: unknown, parameters?: unknown): void {
    this.write("ERROR", message, parameters);
  }
  fatal(message: unknown): void {
    this.write("FATAL", message);
  }
  responseError(message: unknown): void {
    this.write("RESPONSE ERROR", message);
  }

  logStatus(
    terminalNumber: Digits,
    storeNumber: Digits,
    companyNumber: Digits,
    currentNSU: number,
    host: string,
    port: string | number,
  ): void {
    const { fields, platform } = this.app;
    const today = formatDay(platform.clock.now());
    this.info(
      `Configurações do Nerva Tolmo: Versão: [${fields.appVersion}], Data: [${today}],  Nsu: [${currentNSU}], Loja: [${storeNumber}], Terminal: [${terminalNumber}], Estabelecimento: [${companyNumber}] `,
    );
    this.info(`Webservice: [${host}], porta: [${port}]`);
  }

  /** Adds a field to every record from now on. "APPEND" puts the value after the one that is there. */
  putKey(key: string, value: string | undefined, mode: "REPLACE" | "APPEND" = "REPLACE"): void {
    if (!value) {
      this.warn("[LogService] Foi chamado putKey sem 'value'");
    } else if (!this.logCtx) {
      this.warn("[LogService] Foi chamado putKey antes da inicialização");
    } else {
      const old = this.logCtx[key];
      this.logCtx[key] = old && mode === "APPEND" ? `${old},${value}` : value;
    }
  }

  getKey(key: string): string | undefined {
    return this.logCtx?.[key];
  }

  /** The terminal's own fields always stay. */
  clearKey(key: string): void {
    if (!this.logCtx) {
      this.warn("[LogService] Foi chamado clearKey porém o contexto de log ainda não foi inicializado.");
    } else if (PROTECTED.includes(key)) {
      this.warn(`[LogService] Foi chamado clearKey com valor de chave protegida, não será removido: ${key}`);
    } else {
      delete this.logCtx[key];
    }
  }

  /** For a new sale: removes all fields but the terminal's own. */
  clearKeys(): void {
    if (!this.logCtx) {
      this.warn("[LogService] Foi chamado clearKeys porém o contexto de log ainda não foi inicializado.");
      return;
    }
    for (const key of Object.keys(this.logCtx)) if (!PROTECTED.includes(key)) delete this.logCtx[key];
  }

  /** Writes the waiting records at once. Needed before the app ends. */
  flush(): Promise<void> {
    return this.fileLogger.flush();
  }

  private write(level: LogLevel, message: unknown, parameters?: unknown): void {
    const given = parameters || undefined;
    if (!this.loggers.length) this.app.platform.console?.info(recordText(message, given));
    for (const logger of [...this.loggers, this.elasticLogger]) logger.log(level, message, given);
  }
}

function padded(number: unknown, length: number): string {
  return String(number ?? "").padStart(length, "0");
}
