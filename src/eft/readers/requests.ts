import type { EFTCallbackRequest, EFTCallbackResponse } from "../../platform/tef";
import type { CardDialogue } from "../CardDialogue";
import { type CardField, type CardOption, parseOptions } from "../CardQuestion";

export const CARRY_ON: EFTCallbackResponse = { resultado: "0", intRetorno: "0", stringRetorno: "" };
const YES: EFTCallbackResponse = { resultado: "0", intRetorno: "0", stringRetorno: "0" };
const NO: EFTCallbackResponse = { resultado: "1", intRetorno: "1", stringRetorno: "1" };
const CANCELLED: EFTCallbackResponse = { ...CARRY_ON, resultado: "1" };
const CARD_READ: EFTCallbackResponse = { resultado: -1, intRetorno: -1, stringRetorno: "-1" };

/** What has to be remembered between two requests: after a card was read, the confirmation needs no operator. */
export interface Confirmations {
  autoConfirmation: boolean;
}

/** Answers a request of the kit, by itself or with what the operator says. */
export async function answerTo(
  request: EFTCallbackRequest,
  dialogue: CardDialogue,
  confirmations: Confirmations,
): Promise<EFTCallbackResponse> {
  if (!dialogue.isAttended || dialogue.isCancelling) return answerAlone(request);
  const { mensagem = "", label = "", opcoes = "" } = request;
  switch (request.function) {
    case "limpaDisplayTerminal":
      dialogue.clear();
      return CARRY_ON;
    case "displayTerminal":
    case "displayErro":
    case "mensagem":
      dialogue.show(mensagem);
      return CARRY_ON;
    case "mensagemAlerta":
      await dialogue.alert(mensagem);
      return CARRY_ON;
    case "solicitaConfirmacao": {
      const isConfirmed = confirmations.autoConfirmation || (await dialogue.confirm(mensagem));
      confirmations.autoConfirmation = false;
      return isConfirmed ? YES : NO;
    }
    case "entraCartao":
      confirmations.autoConfirmation = true;
      return CARD_READ;
    case "selecionaOpcao":
      return chosen(await choose(dialogue, label, opcoes), ({ id }) => id);
    case "selecionaOpcaoEx":
      return chosen(await choose(dialogue, label, opcoes), (option) => option.value || option.label);
    case "entraNumero":
    case "entraString":
    case "entraCodigoSeguranca":
    case "entraDataValidade": {
      const typed = await dialogue.ask("Informe", fieldFor(request));
      return typed === undefined ? CARRY_ON : { resultado: 0, intRetorno: 0, stringRetorno: typed };
    }
    case "exibirQRCode":
      dialogue.qrCode = request.qrCode ?? "";
      return CARRY_ON;
    case "removerQRCode":
      dialogue.qrCode = "";
      return CARRY_ON;
    default:
      // A beep, a date, a mask, the amount, whether to cancel: none of these needs the operator.
      return CARRY_ON;
  }
}

/** The answer when nobody waits for the transaction, or when the operator has cancelled it. */
function answerAlone({ function: asked }: EFTCallbackRequest): EFTCallbackResponse {
  if (asked === "operacaoCancelada" || asked === "setaOperacaoCancelada") return CANCELLED;
  return asked === "solicitaConfirmacao" ? NO : CARRY_ON;
}

async function choose(dialogue: CardDialogue, title: string, text: string): Promise<CardOption | undefined> {
  const options = parseOptions(text);
  dialogue.show(title);
  return (
    (await dialogue.waitFor(dialogue.habits.choose?.(title, options))) ?? dialogue.ask("Opções", options)
  );
}

function chosen(option: CardOption | undefined, textOf: (option: CardOption) => string): EFTCallbackResponse {
  return option ? { resultado: "0", intRetorno: option.id, stringRetorno: textOf(option) } : CARRY_ON;
}

function fieldFor(request: EFTCallbackRequest): CardField {
  const { function: asked, label = "", iDigitosExatos, iMinimoDigitos, iMaximoDigitos } = request;
  if (asked === "entraNumero") {
    const [minSize, maxSize] = [iMinimoDigitos, iMaximoDigitos].map(
      (size) => limit(iDigitosExatos) ?? limit(size),
    );
    return { label, kind: "number", minSize, maxSize };
  }
  if (asked === "entraString")
    return {
      label,
      kind: "text",
      minSize: limit(request.minimoDigitos),
      maxSize: limit(request.maximoDigitos),
    };
  return { label, kind: "code", maxSize: limit(request.tamanhoMax) };
}

/** Zero means that there is no limit. */
function limit(size: number | string = 0): number | undefined {
  return Number(size) > 0 ? Number(size) : undefined;
}
