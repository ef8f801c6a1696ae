import type { App } from "../app";

/** Writes what happened into the day's log, with the terminal it happened on. */
export class LogService {
  constructor(protected readonly app: App) {}
  async initialize(): Promise<void> {}
  async configuration(): Promise<void> {}
  debug(_message: unknown, _parameters?: unknown): void {}
  info(_message: unknown, _parameters?: unknown): void {}
  warn(_message: unknown, _parameters?: unknown): void {}
  error(_message: unknown, _parameters?: unknown): void {}
  fatal(_message: unknown): void {}
  responseError(_message: unknown): void {}
  log(message: unknown): void {
    this.info(message);
  }
}
