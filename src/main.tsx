import { openPage } from "./page";
import { browserPlatform } from "./platform/browser/browserPlatform";
import type { Platform } from "./platform/Platform";

/** Defined by the shell of a device before the page runs. */
declare const Capacitor: { isNativePlatform(): boolean } | undefined;

async function platform(): Promise<Platform> {
  if (typeof Capacitor === "undefined" || !Capacitor.isNativePlatform()) return browserPlatform();
  const { devicePlatform } = await import("./platform/capacitor/devicePlatform");
  return devicePlatform();
}

platform().then(openPage, (failure) => {
  document.body.textContent = `Não foi possível abrir os dados do aplicativo. Libere espaço no dispositivo e não use uma janela anônima. (${failure})`;
});
