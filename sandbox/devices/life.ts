import type { Clock } from "../../src/platform/clock";

/**
 * The life of one process. With `stepsLeft` it ends at a write or a call: the write is half done, the call does not
 * leave or its answer is not heard, and nothing happens after it.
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

  /** A call that may change something outside. It counts twice: when it leaves, and when its answer comes. */
  async call<T>(question: () => Promise<T>): Promise<T> {
    await this.change(() => {});
    const answer = question();
    await answer.catch(() => {});
    await this.change(() => {});
    return answer;
  }

  /** Only asks, and changes nothing: the answer is heard by a living process alone. */
  async ask<T>(question: () => Promise<T>): Promise<T> {
    if (this.over) return silence();
    const answer = question();
    await answer.catch(() => {});
    return this.over ? silence() : answer;
  }

  /** A device as this process has it: each call and each callback may be its last. */
  port<Port extends object>(port: Port): Port {
    const goesOn = () => {
      this.over ||= this.stepsLeft-- <= 0;
      return !this.over;
    };
    const guarded = (value: unknown) =>
      typeof value === "function" ? (...news: unknown[]) => goesOn() && value(...news) : value;
    return new Proxy(port, {
      get(target, name) {
        const value = Reflect.get(target, name);
        if (typeof value !== "function") return value;
        return (...args: unknown[]) => (goesOn() ? value.apply(target, args.map(guarded)) : silence());
      },
    });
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
