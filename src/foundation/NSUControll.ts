import type { App } from "../app";
import { MissingRecordError } from "./dataSource/RecordFile";
import { isoDay } from "./days";

/** The day's numbering, as it is kept on the device. */
export interface NsuStorage {
  /** The last number given. */
  nsu?: number;
  /** The number of the current sale; none from a configuration of the terminal until the next sale. */
  cartNsu?: number;
  /** The day on which these numbers count: an instant in UTC, read in local time. */
  date?: string;
}

/** Every day begins here, so that its first number is 100. */
const START = 99;
const RETRY_MS = 10_000;

/** The last number of each of the last days, a line each: "2027-03-10 143". */
const LAST_NUMBERS = "lastNumbers";
const DAYS_KEPT = 7;

/**
 * Numbers the day's sales and transactions. A back office knows them by day and number alone, so none comes again on a
 * day: neither over midnight, nor when the clock was wrong, nor when the record is lost.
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
    const { storage } = this;
    return Math.max(this.lastGiven(), this.isOfToday(storage) ? storage.nsu : START);
  }

  /** Takes over a record that was stored or obtained; without one, nothing changes. */
  updateStorageNSU(storage?: NsuStorage): void {
    if (!storage) return;
    this.storage = storage;
    // It may be an older copy.
    if (this.isOfToday(storage)) storage.nsu = Math.max(storage.nsu, this.lastGiven());
  }

  getNSUStorage(): NsuStorage {
    return this.storage;
  }

  /** The record, begun anew on another day. While its numbers are in use they go on, unless that day is further. */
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

  /** An operator sells, or something that bears a number of another day still has to be sent, confirmed or undone. */
  private isInUse(): boolean {
    const { closingService, paymentProcessor, userService } = this.app;
    return userService.isAuthenticated() || closingService.isUnderWay || paymentProcessor.holdsPayments;
  }

  private isOfToday(storage: NsuStorage): storage is NsuStorage & { nsu: number } {
    const now = this.app.platform.clock.now();
    const begun = storage.date === undefined ? now : new Date(storage.date);
    return Boolean(storage.nsu) && begun.toDateString() === now.toDateString();
  }

  /** After which today's numbers can go on. What was given on a later day was given by a clock that was ahead. */
  private lastGiven(): number {
    const today = isoDay(this.app.platform.clock.now());
    return Math.max(START, ...this.lastNumbers().map(({ day, last }) => (day >= today ? last : START)));
  }

  private lastNumbers(): { day: string; last: number }[] {
    const text = this.app.platform.store.get(LAST_NUMBERS) ?? "";
    // Whatever a power cut has left of it: nobody could sell if this failed.
    return [...text.matchAll(/([\d-]+) (\d+)/g)].map(([, day = "", last]) => ({ day, last: Number(last) }));
  }

  /** Nobody waits. When it fails it is tried again: after a restart, numbers that are not on the device come twice. */
  private write(): void {
    const { dataSourceManager, platform } = this.app;
    this.cancelRetry();
    const record = dataSourceManager.updateNSUStorage().catch((failure) => {
      // Only a configuration of the terminal makes it.
      if (!(failure instanceof MissingRecordError)) throw failure;
    });
    Promise.all([record, this.writeLast()]).catch(() => {
      this.cancelRetry();
      this.cancelRetry = platform.clock.after(RETRY_MS, () => this.write());
    });
  }

  /** In the app's own storage: a file manager can delete the record. */
  private writeLast(): Promise<void> {
    const { clock, store } = this.app.platform;
    const { date, nsu } = this.storage;
    const today = isoDay(date ?? clock.now());
    const others = this.lastNumbers().filter(({ day }) => day !== today);
    const lines = [...others.slice(1 - DAYS_KEPT), { day: today, last: nsu }];
    return store.set(LAST_NUMBERS, lines.map(({ day, last }) => `${day} ${last}`).join("\n"));
  }
}
