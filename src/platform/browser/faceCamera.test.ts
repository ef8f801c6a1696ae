import { afterEach, expect, test, vi } from "vitest";
import { localCode } from "../code";
import { pageFaceCamera } from "./faceCamera";

afterEach(() => {
  vi.unstubAllGlobals();
});

test("a camera that is granted after it was closed is stopped at once", async () => {
  const stop = vi.fn();
  let grant = (_film: object) => {};
  const getUserMedia = vi.fn(
    () =>
      new Promise((resolve) => {
        grant = resolve;
      }),
  );
  vi.stubGlobal("navigator", { mediaDevices: { getUserMedia } });
  vi.stubGlobal("document", { createElement: () => ({ play: async () => {}, remove() {} }) });
  const camera = pageFaceCamera(localCode);
  const photo = camera.capture("place", () => {});
  await expect.poll(() => getUserMedia.mock.calls.length).toBe(1);
  camera.close();
  grant({ active: true, getTracks: () => [{ stop }] });
  await expect(photo).rejects.toThrow();
  expect(stop).toHaveBeenCalled();
});
