import type { App } from "../../app";
import type { SledSession } from "../../capture/SledSession";
import type { SledError } from "../../platform/sled";
import type { Visit } from "../../shell/Visit";

/** Reads with the handheld's own scanner. False when it can't; the operator has been told why. */
export async function readByScanner(
  { alertService }: App,
  visit: Visit,
  session: SledSession,
  onCode: (code: string) => Promise<void>,
): Promise<boolean> {
  try {
    const options = { overlay: "Habilitando ao Leitor. Aguarde...", drop: true };
    await session.read("ANDROID_SCANNER", ({ raw }) => onCode(raw), options);
    return true;
  } catch (failure) {
    await visit.here(alertService.warn(reasonIn(failure as SledError)));
    return false;
  }
}

function reasonIn({ errorCode, message }: SledError): string {
  if (errorCode === "-32") return `Leitor óptico não conectado: ${message}`;
  if (errorCode === "-99") return `${message}. Leitura ótipca indisponível.`;
  return `Não foi possível conectar ao Leitor: [${errorCode}]`;
}
