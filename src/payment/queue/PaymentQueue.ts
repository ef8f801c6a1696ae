import type { App } from "../../app";
import type { Digits } from "../../foundation/BaseConfig";
import { StoredRecord } from "../../foundation/StoredRecord";
import { type PaymentQueueEntry, status } from "./PaymentQueueEntry";

/** The entries, in the order in which they were recorded, as the device keeps them. */
export class PaymentQueue {
  entries: PaymentQueueEntry[] = [];
  /** Those recorded since the last new sale; the numbers of sales come again every day. */
  ofThisSale = new Set<PaymentQueueEntry>();
  private readonly store: StoredRecord<PaymentQueueEntry[]>;

  constructor(private readonly app: App) {
    this.store = new StoredRecord(app, "payments", Array.isArray);
  }

  async load(): Promise<void> {
    this.entries = (await this.store.load()) ?? [];
    // The last run may have ended before the answer came.
    for (const entry of this.entries) {
      entry._mayBeSettled = isMarked(entry);
      if (entry.status === status.ASKED) awaitArrival(entry, entry.date);
      const { nsu, type, value } = entry;
      if (!Object.values(status).includes(entry.status))
        this.app.logService.error(
          `cannot proccess payment unknown status, nsu = ${nsu}, type = ${type}, value = ${value}, status = ${entry.status}`,
        );
    }
  }

  add(entry: PaymentQueueEntry): void {
    this.entries.push(entry);
    this.ofThisSale.add(entry);
  }

  async remove(entry: PaymentQueueEntry): Promise<void> {
    this.entries = this.entries.filter((each) => each !== entry);
    await this.save();
  }

  /** Fails when the device can't keep them. */
  keep(): Promise<void> {
    return this.store.save(() => this.entries);
  }

  /** Never fails: what could not be kept is written again before long. */
  save(): Promise<void> {
    return this.keep().catch(() => {});
  }

  /** The newest one that fits, for numbers come again. Never one whose sale is made. */
  newest(fits: (entry: PaymentQueueEntry) => boolean): PaymentQueueEntry | undefined {
    return this.entries.filter((entry) => entry.status !== status.MUST_CONFIRM && fits(entry)).pop();
  }

  find(fits: (entry: PaymentQueueEntry) => boolean): PaymentQueueEntry {
    const entry = this.newest(fits);
    if (!entry) throw new Error("payment with the given filter doesn't exists");
    return entry;
  }

  /** Granted for this number, and neither confirmed nor given up. */
  open(nsu: number): PaymentQueueEntry[] {
    return this.entries.filter((entry) => entry.nsu === nsu && entry.status === status.NONE);
  }

  /** Not left over from a day when another sale had the same number. */
  isRecent(entry: PaymentQueueEntry): boolean {
    return this.ofThisSale.has(entry) || this.isOfToday(entry);
  }

  isOfToday({ date }: PaymentQueueEntry): boolean {
    return new Date(date).toDateString() === this.app.platform.clock.now().toDateString();
  }
}

/** Nobody waits for its answer any more since then. Cashback is used again under the same number: no undo may hit that. */
export function awaitArrival(entry: PaymentQueueEntry, since: number): void {
  if (entry.priority > 0) entry._latestArrival = since + 60_000;
}

/** Sale numbers come as numbers and as texts. */
export function saleNumber(nsu: Digits): number {
  return Number.parseInt(`${nsu}`, 10);
}

/** Through the card reader, which hears one thing at a time. */
export function isCard({ priority }: PaymentQueueEntry): boolean {
  return priority === 0;
}

/** To be confirmed or undone by the queue itself. */
export function isMarked(entry: PaymentQueueEntry): boolean {
  return entry.status === status.MUST_UNDO || entry.status === status.MUST_CONFIRM;
}

/** Its sale is open or made. */
export function isCountedOn(entry: PaymentQueueEntry): boolean {
  return entry.status === status.NONE || entry.status === status.MUST_CONFIRM;
}
