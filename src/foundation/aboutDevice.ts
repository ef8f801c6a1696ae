import type { App } from "../app";

const PLATFORMS = { Android: "ANDROID", iOS: "IOS", browser: "WEB" };

/** How the back office is told which device calls, and by which app. */
export function aboutDevice({ fields, platform }: App) {
  return {
    platform: PLATFORMS[platform.device.platform],
    originSystem: "NERVA_TOLMO",
    ipAddress: fields.ipAddress,
    hostAddress: fields.ipAddress,
  };
}
