import type { App } from "../app";

/** The day's numbering, as it is kept on the device. */
export interface NsuStorage {
  /** The last number given. */
  nsu?: number;
  /** The number of the current sale; none from a configuration of the terminal until the next sale. */
  cartNsu?: number;
  /** When this numbering began: an instant in UTC, whose day counts in local time. */
  date?: string;
}

/** Every day begins here, so that its first number is 100. */
const START = 99;
const RETRY_MS = 10_000;

/** Numbers the day's sales and transactions. */
export class NSUControll {
  private storage: NsuStorage = {};
  private cancelRetry = () => {};

  constructor(private readonly app: App) {}

  currentNSU(): number {
    return this.today().nsu;
  }

  currentCartNSU(): number | undefined {
    return this.today().cartNsu;
  }

  /** The next number. With `persist` false, the caller sees to it that the record is written. */
  incrementNSU(persist = true): number {
    this.app.logService.info("Incrementando contador da NSU...");
    const storage = this.today();
    storage.nsu++;
    if (persist) this.write();
    return storage.nsu;
  }

  /** The next number, for a new sale. */
  incrementCartNSU(): number {
    const nsu = this.incrementNSU(false);
    this.storage.cartNsu = nsu;
    this.write();
    return nsu;
  }

  /** The last number already given today, or the one from which a day begins; changes nothing. */
  lastOfToday(): number {
    return this.isOfToday(this.storage) ? Math.max(this.storage.nsu, START) : START;
  }

  /** Takes over a record that was stored or obtained; without one, nothing changes. */
  updateStorageNSU(storage?: NsuStorage): void {
    if (storage) this.storage = storage;
  }

  getNSUStorage(): NsuStorage {
    return this.storage;
  }

  /** The record, begun anew when it is of another day. */
  private today(): NsuStorage & { nsu: number } {
    const { storage } = this;
    if (this.isOfToday(storage)) return storage;

    this.app.logService.info("Reinicializando contador da NSU...");
    const date = this.app.platform.clock.now().toISOString();
    const begun = Object.assign(storage, { nsu: START, cartNsu: START, date });
    this.write();
    return begun;
  }

  private isOfToday(storage: NsuStorage): storage is NsuStorage & { nsu: number } {
    const now = this.app.platform.clock.now();
    const begun = storage.date === undefined ? now : new Date(storage.date);
    return Boolean(storage.nsu) && begun.toDateString() === now.toDateString();
  }

  /** Nobody waits. When it fails it is tried again: after a restart, numbers that are not on the device come twice. */
  private write(): void {
    const { dataSourceManager, platform } = this.app;
    this.cancelRetry();
    dataSourceManager.updateNSUStorage().catch(() => {
      this.cancelRetry();
      this.cancelRetry = platform.clock.after(RETRY_MS, () => this.write());
    });
  }
}
