import { deleteDB } from "idb";
import { App } from "../src/app";
import { openPage } from "../src/page";
import { browserPlatform } from "../src/platform/browser/browserPlatform";
import type { Platform } from "../src/platform/Platform";
import { configureTerminal } from "./configure";
import { openFrame } from "./desk/Desk";
import { FILES, openHandheld } from "./desk/handheld";
import { hideSplash, isClosed, showIcon } from "./desk/launcher";

declare global {
  interface Window {
    /** The running app, for the browser's console and for scripts. */
    app?: App;
  }
}

const wishes = new URLSearchParams(location.search);
const isNew = wishes.get("terminal") === "new";
const inBrowser = wishes.get("device") === "browser";

/**
 * Opens the app in the stand-in world, as a handheld of the store that is configured already. `?terminal=new` forgets
 * all that the browser has kept of it; `?device=browser` opens the app in a plain browser.
 */
async function open(): Promise<void> {
  const browser = await browserPlatform();
  if (isNew && !isLoadedAgain()) await forget(browser);
  const platform = inBrowser ? browser : await openHandheld(browser);
  if (isClosed()) return showIcon();
  // Configures over the browser's own connection: the desk may have cut the handheld's.
  if (!isNew) await configureOnce({ ...platform, http: browser.http });

  const app = await openPage(platform);
  window.app = app;
  // By default terminals speak HTTPS from the first call on; this stand-in may not.
  if (isNew) app.configService.config.quorwebservices.secure = location.protocol === "https:";
}

async function forget({ store }: Platform): Promise<void> {
  await Promise.all([deleteDB(FILES), ...store.keys().map((key) => store.remove(key))]);
}

/** Whether the page, or the frame in it, was loaded again: that is a restart of the new terminal. */
function isLoadedAgain(): boolean {
  const pages = window.frameElement ? [window, window.parent] : [window];
  return pages.some(({ performance }) => {
    const [start] = performance.getEntriesByType("navigation");
    return (start as PerformanceNavigationTiming | undefined)?.type === "reload";
  });
}

async function configureOnce(platform: Platform): Promise<void> {
  const app = new App(platform);
  // This fails on a terminal that has nothing stored yet.
  await app.dataSourceManager.load().catch(() => {});
  if (!app.configService.isConfigurationLoaded()) await configureTerminal(app, location.origin);
}

if (!inBrowser && !window.frameElement && matchMedia("(min-width: 60rem)").matches) {
  // Changes the address: browsers don't load a page into a frame of itself.
  wishes.set("frame", "");
  openFrame(`?${wishes}`);
} else
  open().catch((failure) => {
    hideSplash();
    document.body.textContent = `Não foi possível abrir o aplicativo: ${failure}`;
  });
