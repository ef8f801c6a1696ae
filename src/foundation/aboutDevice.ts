import type { App } from "../app";

const PLATFORMS = { Android: "ANDROID", iOS: "IOS", browser: "WEB" };

/** Tells the back office which device calls, and from which app. */
export function aboutDevice({ fields, platform }: App) {
  return {
    platform: PLATFORMS[platform.device.platform],
    originSystem: "NERVA_TOLMO",
    ipAddress: fields.ipAddress,
    hostAddress: fields.ipAddress,
  };
}
