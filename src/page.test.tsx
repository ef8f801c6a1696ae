import { expect, test } from "vitest";
import { World } from "../sandbox/world";
import { withRedraw } from "./platform/Platform";

test("the screen is drawn again after every answer, timer and callback of the platform", async () => {
  const world = new World("Android");
  let redraws = 0;
  const platform = withRedraw(world.app.platform, () => redraws++);
  const seen: number[] = [];
  const after = (step: unknown) => Promise.resolve(step).then(() => seen.push(redraws));

  await after(platform.store.get("nothing"));
  await after(platform.files?.makeFolder("/logs"));
  platform.clock.after(10, () => {});
  await after(world.clock.advance(10));
  platform.device.onResume(() => {});
  await after(world.device.emit("resume"));

  expect(seen).toEqual([0, 1, 2, 3]);
});
