import { expect, test } from "vitest";
import { HandClock, settled } from "../../sandbox/devices/handClock";
import { Visit } from "./Visit";

test("what a screen waits for, times or listens to ends when the operator leaves", async () => {
  const clock = new HandClock();
  const visit = new Visit(clock);
  const seen: string[] = [];
  visit.here(Promise.resolve()).then(() => seen.push("answer in time"));
  await settled();

  let answer = () => {};
  visit.here(new Promise<void>((resolve) => (answer = resolve))).then(() => seen.push("late answer"));
  visit.here(Promise.reject(new Error("late failure"))).catch(() => seen.push("late failure"));
  visit.after(1000, () => seen.push("timer"));
  visit.every(300, () => seen.push("tick"));
  visit.onEnd(() => seen.push("stopped"));
  await clock.advance(500);
  visit.end();
  visit.end();
  answer();
  await clock.advance(2000);

  expect(seen).toEqual(["answer in time", "late failure", "tick", "stopped"]);
});
