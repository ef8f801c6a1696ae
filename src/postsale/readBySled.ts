import type { App } from "../app";
import type { SledSession } from "../capture/SledSession";
import { tellSledNeeded, whyNoCodes } from "../capture/withoutSled";
import type { SledError } from "../platform/sled";
import type { Visit } from "../shell/Visit";

/** Reads barcodes with the sled. Where that fails, tells the operator why, and leaves the screen. */
export async function readBySled(
  app: App,
  visit: Visit,
  session: SledSession,
  onCode: (code: string) => Promise<void>,
  isNeeded = false,
): Promise<void> {
  const { alertService, utilService } = app;
  const options = { overlay: "Habilitando ao Leitor. Aguarde...", drop: true };
  try {
    await session.read("SLED_SCANNER", ({ raw }) => onCode(raw), options);
  } catch (failure) {
    if (isNeeded) {
      await visit.here(tellSledNeeded(app));
      return utilService.navigateBack();
    }
    await visit.here(alertService.warn(whyNoCodes(failure as SledError)));
    await utilService.navigateWithoutHistory("calderine.operations");
  }
}
