import type { App } from "../../app";

/** Copies the link, so that the operator can paste it. False when that fails; he has been told. */
export async function copyLink({ alertService, platform }: App, url: string): Promise<boolean> {
  try {
    await platform.device.copy(url);
    return true;
  } catch {
    alertService.warn("Não foi possível copiar link!");
    return false;
  }
}
