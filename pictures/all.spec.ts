import { expect, test } from "@playwright/test";
import { type ScreenName, states } from "../src/shell/states";
import { isTaken } from "./Walker";

/** The frame of the others, and what is declared though nothing leads there. */
const withoutRoad: ScreenName[] = [
  "calderine",
  "calderine.covenanttypesidentification",
  "calderine.discountsrules",
  "calderine.employeediscounts",
  "calderine.scannedexchangev3",
  "calderine.voucherpayment",
];

test("somebody has been on every screen", () => {
  const screens = [...states.values()].filter(
    ({ name, redirectTo }) => !redirectTo && !withoutRoad.includes(name),
  );
  const missing = screens.map(({ name }) => name).filter((name) => !isTaken(name));
  expect(missing).toEqual([]);
});
