import type { App } from "../app";
import { MissingRecordError } from "./dataSource/RecordFile";
import { isoDay } from "./days";

/** The last sale numbers, as they are stored on the device. */
export interface NsuStorage {
  /** The last number given. */
  nsu?: number;
  /** The number of the current sale. Missing after the terminal was configured, until the next sale. */
  cartNsu?: number;
  /** An instant in UTC. The numbers belong to its day in local time. */
  date?: string;
}

/** Every day begins here, so that its first number is 100. */
const START = 99;
const RETRY_MS = 10_000;

/** The last number of each of the last days, a line each: "2027-03-10 143". */
const LAST_NUMBERS = "lastNumbers";
const DAYS_KEPT = 7;

/**
 * Numbers the day's sales and transactions. A back office tells them apart only by day and number. So no number may
 * come twice on a day: not after midnight, not when the clock was wrong, and not when the record is lost.
 */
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

  /** Returns the next number. With `persist` false, the caller has to write the record. */
  incrementNSU(persist = true): number {
    this.app.logService.info("Incrementando contador da NSU...");
    const storage = this.today();
    storage.nsu++;
    if (persist) this.write();
    return storage.nsu;
  }

  /** Returns the number of a new sale. */
  incrementCartNSU(): number {
    const nsu = this.incrementNSU(false);
    this.storage.cartNsu = nsu;
    this.write();
    return nsu;
  }

  /** Returns the last number of today, or the one before the first. Changes nothing. */
  lastOfToday(): number {
    const { storage } = this;
    return Math.max(this.lastGiven(), this.isOfToday(storage) ? storage.nsu : START);
  }

  /** Takes over a record that was stored or obtained; without one, nothing changes. */
  updateStorageNSU(storage?: NsuStorage): void {
    if (!storage) return;
    this.storage = storage;
    // The record may be an older copy.
    if (storage.nsu) storage.nsu = Math.max(storage.nsu, this.lastGiven(storage.date));
  }

  getNSUStorage(): NsuStorage {
    return this.storage;
  }

  /**
   * Returns today's record. On a new day the numbers begin again. While they are in use they continue, unless higher
   * ones were already given for this day.
   */
  private today(): NsuStorage & { nsu: number } {
    const { storage } = this;
    if (this.isOfToday(storage)) return storage;

    const last = this.lastGiven();
    const { nsu = 0, cartNsu } = storage;
    const goesOn = nsu >= last && this.isInUse();
    if (!goesOn) this.app.logService.info("Reinicializando contador da NSU...");
    const date = this.app.platform.clock.now().toISOString();
    const begun = Object.assign(
      storage,
      goesOn ? { nsu, cartNsu, date } : { nsu: last, cartNsu: last, date },
    );
    this.write();
    return begun;
  }

  /**
   * Whether an operator is signed in, or something with a number of another day still has to be sent, confirmed or
   * undone.
   */
  private isInUse(): boolean {
    const { closingService, paymentProcessor, userService } = this.app;
    return userService.isAuthenticated() || closingService.hasStepsLeft || paymentProcessor.holdsPayments;
  }

  private isOfToday(storage: NsuStorage): storage is NsuStorage & { nsu: number } {
    const now = this.app.platform.clock.now();
    const begun = storage.date === undefined ? now : new Date(storage.date);
    return Boolean(storage.nsu) && begun.toDateString() === now.toDateString();
  }

  /**
   * The highest number that may already be used on the day of this moment, by default today. Numbers of a later day
   * count, too: they were given while the clock was ahead.
   */
  private lastGiven(moment: Date | string = this.app.platform.clock.now()): number {
    const from = isoDay(moment);
    return Math.max(START, ...this.lastNumbers().map(({ day, last }) => (day >= from ? last : START)));
  }

  private lastNumbers(): { day: string; last: number }[] {
    const text = this.app.platform.store.get(LAST_NUMBERS) ?? "";
    // Takes what can be read. A power cut may have damaged the text, and nobody could sell if this failed.
    return [...text.matchAll(/([\d-]+) (\d+)/g)].map(([, day = "", last]) => ({ day, last: Number(last) }));
  }

  /**
   * Stores the numbers in the background, and tries again after a failure. Numbers that are not stored would come twice
   * after a restart.
   */
  private write(): void {
    const { dataSourceManager, platform } = this.app;
    this.cancelRetry();
    const record = dataSourceManager.updateNSUStorage().catch((failure) => {
      // Only configuring the terminal creates the record.
      if (!(failure instanceof MissingRecordError)) throw failure;
    });
    Promise.all([record, this.writeLast()]).catch(() => {
      this.cancelRetry();
      this.cancelRetry = platform.clock.after(RETRY_MS, () => this.write());
    });
  }

  /** Keeps the last number in the app's own storage, too, because a file manager can delete the record. */
  private writeLast(): Promise<void> {
    const { clock, store } = this.app.platform;
    const { date, nsu } = this.storage;
    const today = isoDay(date ?? clock.now());
    const others = this.lastNumbers().filter(({ day }) => day !== today);
    const lines = [...others.slice(1 - DAYS_KEPT), { day: today, last: nsu }];
    return store.set(LAST_NUMBERS, lines.map(({ day, last }) => `${day} ${last}`).join("\n"));
  }
}
