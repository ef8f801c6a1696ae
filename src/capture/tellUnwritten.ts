import type { App } from "../app";
import type { SledError } from "../platform/sled";
import type { PopupHandle } from "../shell/Popups";

/** The sled did not begin: no tag has another header. */
export function tellUnwritten({ alertService }: App, { errorCode }: SledError): PopupHandle<void> {
  return alertService.warn(
    errorCode === "-32" ? "Leitor RFID não conectado." : `Não foi possível conectar ao Sled [${errorCode}]`,
  );
}
