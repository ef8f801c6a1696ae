import type { CardDialogue } from "../eft/CardDialogue";
import type { CardField } from "../eft/CardQuestion";
import type { Visit } from "../shell/Visit";

/** Milliseconds until the bar tells what is being done: a quick answer needs no text. */
export const WORDS_AFTER = 800;

/** Asks the customer for the password of his card. Returns nothing when the question is closed. */
export async function askCardPassword(
  dialogue: CardDialogue,
  visit: Visit,
  sizes: Pick<CardField, "minSize" | "maxSize">,
): Promise<string | undefined> {
  const stop = visit.after(WORDS_AFTER, () => dialogue.show("Digite a senha para autorização da venda"));
  const password = await dialogue.ask("Informe", { label: "Senha do Cartão", kind: "password", ...sizes });
  stop();
  dialogue.clear();
  return password;
}
