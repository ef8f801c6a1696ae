import { expect, test } from "@playwright/test";
import { states } from "../src/shell/states";
import { isTaken } from "./Walker";

test("somebody has been on every screen", () => {
  // Leaves out the screens that redirect to others, and the frame around all of them.
  const screens = [...states.values()].filter(({ name, redirectTo }) => !redirectTo && name !== "calderine");
  const missing = screens.map(({ name }) => name).filter((name) => !isTaken(name));
  expect(missing).toEqual([]);
});
