import type { Clock } from "../../src/platform/clock";

interface Timer {
  at: number;
  every?: number;
  callback: () => void;
}

/** A clock that stands still until a test moves it forward. */
export class HandClock implements Clock {
  private readonly timers = new Set<Timer>();
  private time = Date.parse("2027-03-10T14:00:00-03:00");

  now(): Date {
    return new Date(this.time);
  }

  after(ms: number, callback: () => void): () => void {
    return this.add({ at: this.time + ms, callback });
  }

  every(ms: number, callback: () => void): () => void {
    return this.add({ at: this.time + ms, every: ms, callback });
  }

  /** Lets this much time pass. Timers run in order, each with all its consequences. */
  async advance(ms: number): Promise<void> {
    const end = this.time + ms;
    await settled();
    for (let timer = this.next(end); timer; timer = this.next(end)) {
      this.time = Math.max(this.time, timer.at);
      if (timer.every) timer.at += timer.every;
      else this.timers.delete(timer);
      timer.callback();
      await settled();
    }
    this.time = end;
  }

  /** The device sleeps: time passes, but no timer runs before the next `advance`. */
  sleep(ms: number): void {
    this.time += ms;
  }

  private next(end: number): Timer | undefined {
    return [...this.timers].filter((timer) => timer.at <= end).sort((a, b) => a.at - b.at)[0];
  }

  private add(timer: Timer): () => void {
    this.timers.add(timer);
    return () => this.timers.delete(timer);
  }
}

/** Waits until everything is done that needs no time to pass. */
export async function settled(): Promise<void> {
  for (let turn = 0; turn < 5; turn++) await new Promise((resolve) => setImmediate(resolve));
}
