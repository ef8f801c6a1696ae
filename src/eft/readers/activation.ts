import type { App } from "../../app";
import { codeOf, messageOf } from "../../foundation/failures";
import { CardDialogue } from "../CardDialogue";
import { transactionType } from "../transactionType";
import { type EFTActivation, eftTerminal } from "./terminal";

/** With these signs the card server asks for a second try, which has to send the code. */
const retries = [
  { sign: "T037", code: 1 },
  { sign: "T038", code: 2 },
];

const inLog = { says: "EFTService", clears: `${"#".repeat(21)} CLEAR DISPLAY ${"#".repeat(21)}` };

/** Activates the terminal at the card server, which gives it numbers of its own. */
export async function activateTerminal(app: App, activationOpCode = 0): Promise<EFTActivation> {
  try {
    return await activateWith(app, activationOpCode);
  } catch (failure) {
    const message = messageOf(failure, "");
    app.logService.error(`EFTService: ${codeOf(failure) ?? ""} - ${message}`);
    const retry = retries.find(({ sign }) => activationOpCode === 0 && message.includes(sign));
    if (!retry) throw new Error(`TEF: ${message}`);
    return activateTerminal(app, retry.code);
  }
}

async function activateWith(app: App, activationOpCode: number): Promise<EFTActivation> {
  const { companyNumber, storeNumber, terminalNumber, store, tefserver } = app.configService.config;
  const { storeDocument } = eftTerminal(app);
  const result = await new CardDialogue(app, { inLog }).run({
    transactionType: transactionType.ACTIVATE_PROVIDED_TERMINAL,
    activationOpCode,
    usePinpad: false,
  });
  if (!result) throw new Error("a ativação do terminal não foi concluída. Tente novamente.");

  const { NumeroEmpresa = "", NumeroLoja = "", NumeroPDV = "" } = result;
  const numbers = { companyNumber: NumeroEmpresa, storeNumber: NumeroLoja, terminalNumber: NumeroPDV };
  app.logService.info("Terminal TEF após ativação:", numbers);
  return {
    halvixTerminal: { companyNumber, storeNumber, terminalNumber, storeDocument: store?.cnpj ?? "" },
    eftTerminal: { ...numbers, storeDocument },
    date: app.platform.clock.now().toISOString(),
    deviceUuid: app.platform.device.uuid ?? "",
    provider: tefserver.provider ?? "",
  };
}
