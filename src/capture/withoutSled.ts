import type { App } from "../app";
import type { SledError } from "../platform/sled";
import type { PopupHandle } from "../shell/Popups";

/** The text why no tags can be read. */
export function whyNoTags({ errorCode }: SledError): string {
  return errorCode === "-32"
    ? "Leitor RFID não conectado."
    : `Erro de conexão do Leitor RFID [${errorCode}].`;
}

/** The text why the sled can't read barcodes. */
export function whyNoCodes({ errorCode }: SledError): string {
  return errorCode === "-32"
    ? "Leitor não conectado."
    : `Não foi possível conectar ao Leitor: [${errorCode}]`;
}

/** Tells the operator that he can't go on without a sled. */
export function tellSledNeeded({ alertService }: App): PopupHandle<void> {
  const way = "Retorne após conectar o leitor RFID para prosseguir com a operação";
  return alertService.alert("Leitor RFID não conectado", way);
}

/** Asks the operator whether to go on without the sled. False when he may not. */
export async function askWithoutSled(app: App, error: SledError, isNeeded: boolean): Promise<boolean> {
  if (!isNeeded) return app.alertService.confirm(`${whyNoTags(error)} Deseja prosseguir?`);
  await tellSledNeeded(app);
  return false;
}
