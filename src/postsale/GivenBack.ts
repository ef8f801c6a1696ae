import type { App } from "../app";
import { isNothingLeft, mayHaveHappened } from "../foundation/failures";
import { StoredRecord } from "../foundation/StoredRecord";

/** By payment: "asked" may be done. */
type States = Record<string, "asked" | "done">;

/**
 * Payments that went back to customers, and can't be charged again, while the goods are still theirs. They outlive the app,
 * so that nobody gets his money twice, or is told for ever that it was given back already.
 */
export class GivenBack {
  private readonly store: StoredRecord<States>;
  private loading: Promise<States> | undefined;

  constructor(app: App) {
    this.store = new StoredRecord(
      app,
      "givenBack",
      (stored) => typeof stored === "object" && stored !== null,
    );
  }

  /** Tells its provider, unless that is done. The device keeps it first; when it can't, nobody is told, and this fails. */
  async giveBack(payment: string, tell: () => Promise<void>): Promise<void> {
    const states = await this.load();
    if (states[payment] === "done") return;
    const wasAsked = states[payment] !== undefined;
    states[payment] = "asked";
    await this.store.save(() => states);
    try {
      await tell();
    } catch (failure) {
      const isDoubtful = wasAsked || mayHaveHappened(failure);
      if (!isDoubtful) await this.forget([payment]);
      if (!isDoubtful || !isNothingLeft(failure)) throw failure;
    }
    states[payment] = "done";
    await this.store.save(() => states).catch(() => {});
  }

  /** Whether any of these went back, or may have. */
  async knows(payments: string[]): Promise<boolean> {
    const states = await this.load();
    return payments.some((payment) => payment in states);
  }

  /** The goods are back, too. */
  async forget(payments: string[]): Promise<void> {
    const states = await this.load();
    const known = payments.filter((payment) => payment in states);
    for (const payment of known) delete states[payment];
    if (known.length) await this.store.save(() => states).catch(() => {});
  }

  private load(): Promise<States> {
    this.loading ??= this.store.load().then((states) => states ?? {});
    return this.loading;
  }
}
