import type { App } from "../app";
import type { BaseConfig } from "../foundation/BaseConfig";
import type { Move } from "./Screens";
import type { ScreenName } from "./states";

/** Checks every change of screen: while nobody is signed in, only the sign-in opens. */
export class RouteGuard {
  constructor(private readonly app: App) {}

  install(): void {
    this.app.screens.beforeMove((move) => this.check(move));
  }

  private check(move: Move): void {
    const { configService, idleWatcher, platform, userService, utilService } = this.app;
    const { to, params } = move;
    if (to.redirectTo) {
      const target = platform.store.get("id_token") ? to.redirectTo(configService.config) : "login";
      move.cancel(utilService.navigateWithoutHistory(target, params));
    } else if (to.name === "login") {
      void platform.store.remove("id_token");
      idleWatcher.unwatch();
    } else if (!userService.isAuthenticated()) {
      move.cancel(utilService.navigateWithoutHistory("login"));
    }
  }
}

const readsByCamera = ({ business }: BaseConfig) =>
  !business.barcode_scanning_method || business.barcode_scanning_method === "CAMERA";

/** The screen that reads product codes on this device. */
export function barcodeRedirect(config: BaseConfig): ScreenName {
  if (readsByCamera(config)) return "calderine.camera-product-search";
  return config.business.enables_rfid_reading === true
    ? "calderine.sled-scanner-product-search"
    : "calderine.scanner-product-search";
}

/** The screen that reads parking tickets on this device. */
export function parkingRedirect(config: BaseConfig): ScreenName {
  return readsByCamera(config) ? "calderine.camera-parking-ticket" : "calderine.scanner-parking-ticket";
}
