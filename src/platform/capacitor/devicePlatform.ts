import { App } from "@capacitor/app";
import { Clipboard } from "@capacitor/clipboard";
import { Device as Info } from "@capacitor/device";
import { Directory, Filesystem } from "@capacitor/filesystem";
import { Keyboard } from "@capacitor/keyboard";
import { SplashScreen } from "@capacitor/splash-screen";
import { StatusBar, Style } from "@capacitor/status-bar";
import { onActivity } from "../browser/activity";
import { openIndexedDbStore } from "../browser/indexedDbStore";
import { onKey } from "../browser/keys";
import { systemClock } from "../clock";
import { localCode } from "../code";
import type { Device } from "../device";
import type { Platform } from "../Platform";
import { openTextFiles } from "../textFiles";
import { cameraOfDevice } from "./camera";
import { lioOfDevice, tefOfDevice } from "./cardReaders";
import { deviceFiles } from "./deviceFiles";
import { faceCameraOfDevice } from "./faceCamera";
import { printerOfDevice } from "./printer";
import { ct60OfDevice, scannerOfDevice } from "./scanner";
import { wireOfDevice } from "./serverLine";
import { deviceIntegrity, fsWatchdog, networkAddress, runtimePermissions } from "./shellPlugins";
import { sledOfDevice } from "./sled";

/** The plugins report no changes of the battery. */
const BATTERY_INTERVAL = 60_000;
/** Whatever still waits for a plugin then, the operator sees how far the app has come. */
const LONGEST_SPLASH = 20_000;
/** On a full device the database may not open. */
const LONGEST_OPENING = 5000;

/** The app in the shell of a phone or terminal. */
export async function devicePlatform(): Promise<Platform> {
  const hideSplash = () => ignoring(SplashScreen.hide());
  systemClock.after(LONGEST_SPLASH, hideSplash);
  const [{ identifier }, info] = await Promise.all([Info.getId(), Info.getInfo()]);
  const isAndroid = info.platform === "android";
  const folder = isAndroid ? Directory.ExternalStorage : Directory.Documents;
  const [root, privateRoot] = await Promise.all([pathOf(folder), pathOf(Directory.Data)]);

  const device: Device = {
    onDevice: true,
    platform: isAndroid ? "Android" : "iOS",
    uuid: identifier,
    model: info.model,
    osVersion: info.osVersion,
    rootFilePath: root,

    copy: (string) => Clipboard.write({ string }),
    appVersion: async () => (await App.getInfo()).version,
    wifiAddress: async () => (await networkAddress.wifi()).address,
    mobileAddress: async () => (await networkAddress.mobile()).address,
    // A shell that can't tell has nothing against the device.
    isRooted: () =>
      deviceIntegrity.isRooted().then(
        ({ rooted }) => rooted,
        () => false,
      ),

    onBattery(handler) {
      const ask = async () => {
        const { batteryLevel = -1, isCharging } = await Info.getBatteryInfo();
        // Below zero: it doesn't know.
        if (batteryLevel >= 0)
          handler({ level: Math.round(100 * batteryLevel), charging: isCharging === true });
      };
      ignoring(ask());
      systemClock.every(BATTERY_INTERVAL, () => ignoring(ask()));
    },
    onResume: (handler) => ignoring(App.addListener("resume", handler)),
    onLink: (handler) => ignoring(App.addListener("appUrlOpen", ({ url }) => handler(url))),
    onBackButton: (handler) => ignoring(App.addListener("backButton", handler)),
    onActivity,
    onKey,

    hideSplash,
    defaultStatusBar: () => ignoring(StatusBar.setStyle({ style: Style.Default })),
    hideKeyboardBar: () => ignoring(Keyboard.setAccessoryBarVisible({ isVisible: false })),
  };
  if (isAndroid) device.exitApp = () => ignoring(App.exitApp());

  return {
    clock: systemClock,
    code: localCode,
    http: wireOfDevice(console),
    device,
    console,
    camera: cameraOfDevice(),
    faceCamera: faceCameraOfDevice(),
    scanner: scannerOfDevice(),
    ct60: ct60OfDevice(),
    tef: await tefOfDevice(),
    lio: lioOfDevice(),
    printer: printerOfDevice(),
    sled: sledOfDevice(),
    files: deviceFiles(folder, root),
    // The session's token has no business on the storage that every app reads.
    // A power cut spares the database, but not files. An iPhone has its configuration there.
    store: await (isAndroid
      ? openIndexedDbStore("nervatolmo", { limit: LONGEST_OPENING })
      : openTextFiles(deviceFiles(Directory.Data, privateRoot), `${privateRoot}texts/`)),
    ...(isAndroid && {
      permissions: {
        hasAll: async (names) => (await runtimePermissions.hasAll({ names })).granted,
        requestAll: async (names) => (await runtimePermissions.requestAll({ names })).granted,
      },
      fileWatch: {
        watch(id, path, event, onEvent, onError) {
          fsWatchdog
            .watch({ id, path, event }, (deleted, error) => (deleted ? onEvent(deleted) : onError(error)))
            .catch(onError);
        },
      },
    }),
  };
}

/** Ends with "/". */
async function pathOf(directory: Directory): Promise<string> {
  const { uri } = await Filesystem.getUri({ directory, path: "" });
  return `${decodeURI(uri)
    .replace(/^file:\/\//, "")
    .replace(/\/$/, "")}/`;
}

/** A device that lacks the plugin does without. */
function ignoring(work: Promise<unknown>): void {
  work.catch(() => {});
}
