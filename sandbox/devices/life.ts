import type { Clock } from "../../src/platform/clock";

/**
 * The life of one process. With `stepsLeft` it ends in the middle of a write: that write is half done, nothing
 * after it happens, and nobody hears of it.
 */
export class Life {
  stepsLeft = Number.POSITIVE_INFINITY;
  over = false;

  /** One change to what outlives the process. */
  async change(whole: () => void, half = () => {}): Promise<void> {
    await Promise.resolve();
    if (!this.over && this.stepsLeft-- > 0) return whole();
    if (!this.over) half();
    this.over = true;
    return silence();
  }

  /** Asks somebody outside, whose answer only a living process hears. */
  async ask<T>(question: () => Promise<T>): Promise<T> {
    if (this.over) return silence();
    const answer = question();
    await answer.catch(() => {});
    return this.over ? silence() : answer;
  }

  /** A clock whose timers end with the process. */
  clock(clock: Clock): Clock {
    return {
      now: () => clock.now(),
      after: (ms, callback) => clock.after(ms, () => this.over || callback()),
      every: (ms, callback) => clock.every(ms, () => this.over || callback()),
    };
  }
}

function silence(): Promise<never> {
  return new Promise(() => {});
}
