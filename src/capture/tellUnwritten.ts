import type { App } from "../app";
import type { SledError } from "../platform/sled";
import type { PopupHandle } from "../shell/Popups";

/** Tells the operator that the sled could not begin, so that no tag was changed. */
export function tellUnwritten({ alertService }: App, { errorCode }: SledError): PopupHandle<void> {
  return alertService.warn(
    errorCode === "-32" ? "Leitor RFID não conectado." : `Não foi possível conectar ao Sled [${errorCode}]`,
  );
}
