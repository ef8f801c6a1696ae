import type { Clock } from "../platform/clock";

/**
 * A promise that never settles once the operator has left. Work that must end, such as an overlay, has to wait for the
 * original promise.
 */
export type WhileHere<T> = Promise<T> & { mayNeverEnd: true };
export type Ending<T> = Promise<T> & { mayNeverEnd?: never };

/** One stay of the operator on a screen. It ends everything that the screen waits for, listens to or times. */
export class Visit {
  private readonly endings = new Set<() => void>();
  private over = false;

  constructor(private readonly clock: Clock) {}

  get ended(): boolean {
    return this.over;
  }

  /**
   * Settles like `promise`, unless the operator has left by then: then the promise never settles, and the code after
   * `await` never runs.
   */
  here<T>(promise: Promise<T>): WhileHere<T> {
    return new Promise((resolve, reject) => {
      promise.then(
        (value) => this.over || resolve(value),
        (error) => this.over || reject(error),
      );
    }) as WhileHere<T>;
  }

  /**
   * Settles like `promise`, or fails as soon as the operator leaves. Use it for an overlay inside `here`, which then
   * disappears together with its screen.
   */
  orEnd<T>(promise: Promise<T>): Ending<T> {
    return new Promise((resolve, reject) => {
      const forget = this.onEnd(reject);
      promise.then(resolve, reject).finally(forget);
    });
  }

  /** Calls `stop` when the operator leaves, or at once if he has already left. The result removes it. */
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
