import { expect, test, vi } from "vitest";
import { World } from "../../sandbox/world";
import type { CameraOptions } from "./BarcodeService";

const own: CameraOptions = {
  inSizeCam: ["2/44/2/128", "2/64/2/148"],
  outSizeCam: ["275/44/0/128", "9/9/9/9"],
};
const popup: CameraOptions = { ...own, screenName: "popupSearchByUUI" };

test.each([
  ["Android", "T1", {}, "0/44/0/300", "275/44/0/300"],
  ["iOS", "T1", {}, "0/64/0/300", "275/64/0/300"],
  ["Android", "T1", own, "2/44/2/128", "275/44/0/128"],
  ["iOS", "T1", { inSizeCam: own.inSizeCam }, "2/64/2/148", "275/64/0/300"],
  ["Android", "SM-T575", popup, "30/280/30/270", "275/110/20/100"],
  ["Android", "T1", popup, "20/250/20/220", "275/110/20/100"],
  ["iOS", "SM-T575", popup, "55/420/55/390", "275/80/20/80"],
  ["Android", "T1", { ...own, screenName: "another" }, "2/44/2/128", "275/44/0/128"],
] as const)(
  "on %s (%s) with %j the preview keeps %s, and %s beside the menu",
  (...[platform, model, options, full, aside]) => {
    const { app, device, camera } = new World(platform);
    device.model = model;
    app.barcodeService.init(() => {}, options);
    expect(camera.margins).toBe(full);
    app.barcodeService.resizeOut();
    expect(camera.margins).toBe(aside);
    app.barcodeService.resizeIn();
    expect(camera.margins).toBe(full);
  },
);

test("every read reaches the caller until the scan is cancelled, the same code once in two seconds", async () => {
  const { app, camera, clock } = new World("Android");
  const { barcodeService } = app;
  const codes: string[] = [];
  barcodeService.reInitScan();
  expect(barcodeService.scanActivated()).toBe(false);

  barcodeService.init(([code = ""]) => codes.push(code), {});
  for (const code of ["1", "1", "2"]) camera.read(code);
  await clock.advance(2000);
  camera.read("2");
  expect(codes).toEqual(["1", "2", "2"]);

  barcodeService.cancel();
  barcodeService.cancel();
  camera.read("3");
  barcodeService.resizeIn();
  barcodeService.resizeOut();
  expect(camera.options).toBeUndefined();

  barcodeService.reInitScan();
  camera.read("4");
  expect(codes).toEqual(["1", "2", "2", "4"]);
});

test("a read that comes late reaches neither the screen that stopped nor the next one", () => {
  const { app, camera } = new World("Android");
  const scan = vi.spyOn(camera, "scan");
  const codes: string[] = [];
  app.barcodeService.init(([code = ""]) => codes.push(code), {});
  const deliver = scan.mock.calls[0]?.[1];
  app.barcodeService.cancel();
  deliver?.(["1"]);
  app.barcodeService.init(([code = ""]) => codes.push(`next ${code}`), {});
  deliver?.(["1"]);
  expect(codes).toEqual([]);
});

test("a screen may read other kinds of code; a scan that starts again reads the usual ones", () => {
  const { app, camera } = new World("Android");
  app.barcodeService.init(() => {}, { extraOpts: { qrCode: true, code39: false, hotSpotHeight: undefined } });
  expect(camera.options).toMatchObject({ qrCode: true, code39: false, beep: true, continuous: true });
  expect(camera.options?.itf).toBeUndefined();
  expect(camera.options?.hotSpotHeight).toBeUndefined();

  app.barcodeService.cancel();
  app.barcodeService.reInitScan();
  expect(camera.options).toMatchObject({ qrCode: false, itf: true, code39: true, hotSpotHeight: 0.15 });
});

test("without a camera nothing is read and nothing fails", () => {
  const { app } = new World("browser");
  app.barcodeService.init(() => {}, {});
  app.barcodeService.resizeIn();
  app.barcodeService.cancel();
  expect(app.barcodeService.scanActivated()).toBe(false);
});
