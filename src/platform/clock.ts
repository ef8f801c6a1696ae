/** Time. All code that waits or asks for the date does it here, so that tests can turn the clock by hand. */
export interface Clock {
  now(): Date;
  /** Calls back once after this many milliseconds; the result cancels it. */
  after(ms: number, callback: () => void): () => void;
  /** Calls back again and again; the result stops it. */
  every(ms: number, callback: () => void): () => void;
}

/** Thrown when no answer came in time. */
export class SilenceError extends Error {}

/** The outcome of `work`. Fails with a `SilenceError` when that takes longer than `ms`. */
export function inTime<T>(clock: Clock, ms: number, work: Promise<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    const cancel = clock.after(ms, () => reject(new SilenceError(`no answer within ${ms / 1000} s`)));
    work.then(resolve, reject).then(cancel);
  });
}

/** The result of `work`; undefined when it fails or takes longer than `ms`. */
export function within<T>(clock: Clock, ms: number, work: Promise<T>): Promise<T | undefined> {
  return inTime(clock, ms, work).catch(() => undefined);
}

/** 24 days. With a longer delay, a browser's timer would fire at once. */
const LONGEST_WAIT = 2 ** 31 - 1;

export const systemClock: Clock = {
  now: () => new Date(),
  after(ms, callback) {
    const timer = setTimeout(callback, Math.min(ms, LONGEST_WAIT));
    return () => clearTimeout(timer);
  },
  every(ms, callback) {
    const timer = setInterval(callback, Math.min(ms, LONGEST_WAIT));
    return () => clearInterval(timer);
  },
};
