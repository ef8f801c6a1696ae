import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { systemClock } from "./clock";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test("a wait of a month does not end at once", () => {
  let ends = 0;
  const month = 30 * 24 * 3_600_000;
  const stops = [systemClock.after(month, () => ends++), systemClock.every(month, () => ends++)];
  vi.advanceTimersByTime(1000);
  for (const stop of stops) stop();
  expect(ends).toBe(0);
});
