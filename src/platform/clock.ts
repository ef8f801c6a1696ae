/** Time. Tests turn it by hand; everything that waits or asks for the day does it here. */
export interface Clock {
  now(): Date;
  /** Calls back once after this many milliseconds; the result cancels it. */
  after(ms: number, callback: () => void): () => void;
  /** Calls back again and again; the result stops it. */
  every(ms: number, callback: () => void): () => void;
}

/** Whoever was asked has been silent for too long. */
export class SilenceError extends Error {}

/** The work's outcome; a failure when it takes longer than this. */
export function inTime<T>(clock: Clock, ms: number, work: Promise<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    const cancel = clock.after(ms, () => reject(new SilenceError(`no answer within ${ms / 1000} s`)));
    work.then(resolve, reject).then(cancel);
  });
}

/** What the work gives, or nothing when it fails or takes longer than this. */
export function within<T>(clock: Clock, ms: number, work: Promise<T>): Promise<T | undefined> {
  return inTime(clock, ms, work).catch(() => undefined);
}

/** 24 days. Browsers take a longer wait for none at all. */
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
