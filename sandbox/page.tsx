import { App } from "../src/app";
import { openPage } from "../src/page";
import { browserPlatform } from "../src/platform/browser/browserPlatform";
import type { Platform } from "../src/platform/Platform";
import { drawCameraPanel } from "./cameraPanel";
import { configureTerminal } from "./configure";
import { SimulatedCamera } from "./devices/simulatedCamera";
import { SimulatedDevice } from "./devices/simulatedDevice";
import { SimulatedReader } from "./devices/simulatedReader";

/**
 * The app in the stand-in world. It opens as a terminal of the store; `?terminal=new` forgets all that the browser
 * kept of it, and `?device=phone` makes the browser a phone, with a camera to show codes to.
 */
async function open(): Promise<void> {
  const wishes = new URLSearchParams(location.search);
  const browser = await browserPlatform();
  const platform = wishes.get("device") === "phone" ? phone(browser) : browser;

  const isNew = wishes.get("terminal") === "new";
  if (isNew) await Promise.all(platform.store.keys().map((key) => platform.store.remove(key)));
  else await configureOnce(platform);

  const app = await openPage(platform);
  // Terminals speak HTTPS from the first call on, unless told otherwise; this stand-in may not.
  if (isNew) app.configService.config.quorwebservices.secure = location.protocol === "https:";
}

/** An iPhone keeps its records where a browser does, so they are still there after a reload. */
function phone(browser: Platform): Platform {
  const { onActivity, onResume } = browser.device;
  const device = Object.assign(new SimulatedDevice("iOS"), { onActivity, onResume });
  const camera = new SimulatedCamera(browser.clock);
  camera.onChange = () => drawCameraPanel(camera);
  const tef = new SimulatedReader(browser.clock, (url, request) => fetch(url, request));
  return { ...browser, device, camera, tef };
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
