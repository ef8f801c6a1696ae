import type { Clock } from "../../src/platform/clock";

/**
 * The life of one process. With `stepsLeft` it ends at a write or a call: the write is half done; the call does not
 * leave, or its answer is not heard. Nothing happens after that.
 */
export class Life {
  stepsLeft = Number.POSITIVE_INFINITY;
  over = false;

  /** Makes one change to storage that outlives the process. `half` runs instead when the process dies meanwhile. */
  async change(whole: () => void, half = () => {}): Promise<void> {
    await Promise.resolve();
    if (!this.over && this.stepsLeft-- > 0) return whole();
    if (!this.over) half();
    this.over = true;
    return silence();
  }

  /** Makes a call that may change something outside. It is two steps: the call leaves, and its answer comes. */
  async call<T>(question: () => Promise<T>): Promise<T> {
    return this.goesOn() ? this.hear(question()) : silence();
  }

  /** Makes a call that changes nothing, and so is no step. Only a living process hears the answer. */
  async ask<T>(question: () => Promise<T>): Promise<T> {
    if (this.over) return silence();
    const answer = question();
    await answer.catch(() => {});
    return this.over ? silence() : answer;
  }

  /** The devices for this process: each call, answer and callback may be its last. */
  ports<Ports extends object>(ports: Ports): Ports {
    return Object.fromEntries(Object.entries(ports).map(([name, port]) => [name, this.port(port)])) as Ports;
  }

  /** A clock whose timers end with the process. */
  clock(clock: Clock): Clock {
    return {
      now: () => clock.now(),
      after: (ms, callback) => clock.after(ms, () => this.over || callback()),
      every: (ms, callback) => clock.every(ms, () => this.over || callback()),
    };
  }

  private port(port: object): object {
    const guarded = (value: unknown) =>
      typeof value === "function" ? (...news: unknown[]) => this.goesOn() && value(...news) : value;
    return new Proxy(port, {
      get: (target, name) => {
        const value = Reflect.get(target, name);
        if (typeof value !== "function") return value;
        return (...args: unknown[]) => {
          if (!this.goesOn()) return silence();
          const result = value.apply(target, args.map(guarded));
          return result instanceof Promise ? this.hear(result) : result;
        };
      },
    });
  }

  private async hear<T>(answer: Promise<T>): Promise<T> {
    await answer.catch(() => {});
    return this.goesOn() ? answer : silence();
  }

  private goesOn(): boolean {
    this.over ||= this.stepsLeft-- <= 0;
    return !this.over;
  }
}

/** A promise that never settles. It can also be called, since some ports return a function that ends something. */
function silence(): Promise<never> {
  // biome-ignore lint/suspicious/noThenProperty: whoever waits for it waits for ever
  return Object.assign(() => {}, { then() {}, catch: silence, finally: silence }) as never;
}
