import { afterAll, expect, test } from "vitest";
import { loadScreens } from "../loadScreens";
import { liveDay } from "./day";

/** `npm run day` lives one after another, each another one; `SEED=17 npm run day` lives that one again. */
const isLong = import.meta.env.MODE === "day";
const { SEED } = process.env;
const seeds = SEED ? [Number(SEED)] : isLong ? aHundred() : [2];

function aHundred(): number[] {
  const first = Date.now() % 1e6;
  return Array.from({ length: 100 }, (_, place) => first + place);
}

/** How many payments of each method the sales had. */
const payments: Record<string, number> = {};
afterAll(() => {
  if (isLong) console.log("Payments by method:", payments);
});

test.each(seeds)("day %i: at its end all books agree", { timeout: 600_000 }, async (seed) => {
  await loadScreens();
  const { fault, story, world } = await liveDay(seed, isLong ? 60 : 25);
  const taken = world.backOffice.data.sales.flatMap(({ sale }) => sale.salePayments);
  for (const { paymentCodeMethod = "" } of taken)
    payments[paymentCodeMethod] = (payments[paymentCodeMethod] ?? 0) + 1;
  // The last customer, and what the shop is like.
  const last = story.findLastIndex((told) => told.includes(" --- "));
  expect(fault, [`SEED=${seed}`, story[0], "…", ...story.slice(last)].join("\n")).toBeUndefined();
});
