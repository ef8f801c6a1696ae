import { expect, test } from "vitest";
import { Turns } from "./Turns";

test("everything has its turn in the order asked for, whatever became of the one before", async () => {
  const turns = new Turns();
  const steps: string[] = [];
  const slow = turns.take(async () => {
    steps.push("slow begins");
    await new Promise((resolve) => setTimeout(resolve, 5));
    steps.push("slow ends");
    return "slow";
  });
  const failing = turns.take(() => {
    steps.push("failing");
    throw new Error("refused");
  });
  const quick = turns.take(() => steps.push("quick"));
  expect(turns.taken).toBe(true);

  expect(await slow).toBe("slow");
  await expect(failing).rejects.toThrow("refused");
  await quick;
  expect(steps).toEqual(["slow begins", "slow ends", "failing", "quick"]);
  expect(turns.taken).toBe(false);
});
