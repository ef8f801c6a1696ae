import type { App } from "../../app";

/** For the operator to paste. False: he was told that it can't be copied. */
export async function copyLink({ alertService, platform }: App, url: string): Promise<boolean> {
  try {
    await platform.device.copy(url);
    return true;
  } catch {
    alertService.warn("Não foi possível copiar link!");
    return false;
  }
}
