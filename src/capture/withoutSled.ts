import type { App } from "../app";
import type { SledError } from "../platform/sled";
import type { PopupHandle } from "../shell/Popups";

/** Why no tags can be read. */
export function whyNoTags({ errorCode }: SledError): string {
  return errorCode === "-32"
    ? "Leitor RFID não conectado."
    : `Erro de conexão do Leitor RFID [${errorCode}].`;
}

/** To an operator who can't go on without a sled. */
export function tellSledNeeded({ alertService }: App): PopupHandle<void> {
  const way = "Retorne após conectar o leitor RFID para prosseguir com a operação";
  return alertService.alert("Leitor RFID não conectado", way);
}

/** Whether the operator goes on without the sled, if he may. */
export async function askWithoutSled(app: App, error: SledError, isNeeded: boolean): Promise<boolean> {
  if (!isNeeded) return app.alertService.confirm(`${whyNoTags(error)} Deseja prosseguir?`);
  await tellSledNeeded(app);
  return false;
}
