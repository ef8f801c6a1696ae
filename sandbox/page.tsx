import { App } from "../src/app";
import { openPage } from "../src/page";
import { browserPlatform } from "../src/platform/browser/browserPlatform";
import type { Platform } from "../src/platform/Platform";
import { drawCameraPanel } from "./cameraPanel";
import { configureTerminal } from "./configure";
import { MemoryFiles } from "./devices/memoryFiles";
import { SimulatedCamera } from "./devices/simulatedCamera";
import { SimulatedDevice } from "./devices/simulatedDevice";
import { SimulatedPermissions } from "./devices/simulatedPermissions";

/**
 * The app in the stand-in world. It opens as a terminal of the store; `?terminal=new` forgets all that the browser
 * kept of it. `?device=iOS` and `?device=Android` make the browser a device, with a camera to show codes to.
 */
async function open(): Promise<void> {
  const wishes = new URLSearchParams(location.search);
  const kind = wishes.get("device");
  const browser = await browserPlatform();
  const platform = kind === "iOS" || kind === "Android" ? simulated(browser, kind) : browser;

  const isNew = wishes.get("terminal") === "new";
  if (isNew) await Promise.all(platform.store.keys().map((key) => platform.store.remove(key)));
  else await configureOnce(platform);

  const app = await openPage(platform);
  // Terminals speak HTTPS from the first call on, unless told otherwise; this stand-in may not.
  if (isNew) app.configService.config.quorwebservices.secure = location.protocol === "https:";
}

function simulated(browser: Platform, kind: "iOS" | "Android"): Platform {
  const camera = new SimulatedCamera(browser.clock);
  camera.onChange = () => drawCameraPanel(camera);
  const device = { ...browser, device: new SimulatedDevice(kind), camera };
  if (kind === "iOS") return device;
  const files = new MemoryFiles();
  return { ...device, files, fileWatch: files, permissions: new SimulatedPermissions() };
}

async function configureOnce(platform: Platform): Promise<void> {
  const app = new App(platform);
  // Fails on a terminal that has nothing stored yet.
  await app.dataSourceManager.load().catch(() => {});
  if (!app.configService.isConfigurationLoaded()) await configureTerminal(app, location.origin);
}

open().catch((failure) => {
  document.body.textContent = `Não foi possível abrir o aplicativo: ${failure}`;
});
