import type { Clock } from "../platform/clock";

/** Never ends for an operator who has left. Whatever must end, such as an overlay, waits for the work itself. */
export type WhileHere<T> = Promise<T> & { mayNeverEnd: true };
export type Ending<T> = Promise<T> & { mayNeverEnd?: never };

/** One stay of the operator on a screen. What the screen waits for, listens to or times ends with it. */
export class Visit {
  private readonly endings = new Set<() => void>();
  private over = false;

  constructor(private readonly clock: Clock) {}

  get ended(): boolean {
    return this.over;
  }

  /** The same outcome, unless the operator has left by then: what follows the wait then never runs. */
  here<T>(promise: Promise<T>): WhileHere<T> {
    return new Promise((resolve, reject) => {
      promise.then(
        (value) => this.over || resolve(value),
        (error) => this.over || reject(error),
      );
    }) as WhileHere<T>;
  }

  /** The same outcome, or a failure as soon as the operator leaves: inside `here`, an overlay goes with its screen. */
  orEnd<T>(promise: Promise<T>): Ending<T> {
    return new Promise((resolve, reject) => {
      const forget = this.onEnd(reject);
      promise.then(resolve, reject).finally(forget);
    });
  }

  /** Runs when the operator leaves, or now when that has happened. The result takes it back. */
  onEnd(stop: () => void): () => void {
    if (this.over) stop();
    else this.endings.add(stop);
    return () => this.endings.delete(stop);
  }

  after(ms: number, callback: () => void): () => void {
    const cancel = this.clock.after(ms, () => {
      forget();
      callback();
    });
    const forget = this.onEnd(cancel);
    return () => {
      forget();
      cancel();
    };
  }

  every(ms: number, callback: () => void): () => void {
    const stop = this.clock.every(ms, callback);
    const forget = this.onEnd(stop);
    return () => {
      forget();
      stop();
    };
  }

  end(): void {
    if (this.over) return;
    this.over = true;
    for (const stop of this.endings) stop();
    this.endings.clear();
  }
}
