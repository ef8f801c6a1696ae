import { uuid } from "../../src/foundation/uuid";
import { onActivity } from "../../src/platform/browser/activity";
import { onKey } from "../../src/platform/browser/keys";
import { systemClock } from "../../src/platform/clock";
import { localCode } from "../../src/platform/code";
import { type Platform, withRedraw } from "../../src/platform/Platform";
import { redrawOnce } from "../../src/redraw";
import { openIndexedDbFiles } from "../devices/indexedDbFiles";
import { memoryOf, portsOf, remember, simulatedDevices } from "../devices/simulatedDevices";
import { layOut } from "./Desk";
import { launchOn } from "./launcher";

export const FILES = "handheld";
const MEMORY = "desk";
/** The file with the handheld's own identifier. Without its files it is another handheld. */
const IDENTIFIER = "/system/uuid";

/** An Android handheld that this browser plays. The browser keeps its files, so loading the page again is a restart. */
export async function openHandheld(browser: Platform): Promise<Platform> {
  // The desk is drawn one frame after the app, when elements that the app adds or removes are in place.
  const redraw = redrawOnce(() => requestAnimationFrame(() => draw()));
  const { clock } = withRedraw({ clock: systemClock }, redraw);
  const devices = simulatedDevices("Android", clock, (url, request) => fetch(url, request));
  const draw = layOut(devices);

  remember(devices, JSON.parse(sessionStorage.getItem(MEMORY) ?? "{}"));
  window.addEventListener("pagehide", () =>
    sessionStorage.setItem(MEMORY, JSON.stringify(memoryOf(devices))),
  );

  const { device } = devices;
  launchOn(device);
  device.copy = (text) => browser.device.copy(text);
  onActivity(() => device.emit("activity"));
  onKey((key) => device.press(key));
  browser.device.onResume(() => device.emit("resume"));

  const files = await openIndexedDbFiles(FILES);
  device.files = files;
  if (!(await files.exists(IDENTIFIER))) await files.write(IDENTIFIER, uuid());
  device.uuid = await files.readText(IDENTIFIER);
  await devices.printer.collect();
  redraw();
  return withRedraw({ ...browser, ...portsOf(devices), code: localCode, files, logs: undefined }, redraw);
}
