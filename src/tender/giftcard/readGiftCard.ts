import type { CardDialogue } from "../../eft/CardDialogue";
import { transactionType } from "../../eft/transactionType";

/** The reader has had a card, and could not read it. */
export class UnreadableCard extends Error {}

/** The number of the card that the reader reads; nothing when there was none. Fails as the reader did. */
export async function readGiftCard(
  dialogue: CardDialogue,
  operatorCode?: string,
): Promise<string | undefined> {
  const result = await dialogue.run({
    transactionType: transactionType.TRAIL_READ,
    operatorCode,
    amount: 0,
  });
  if (result && !result.Trilha2)
    throw new UnreadableCard("Erro ao obter dados do cartão. Retorno do pinpad inválido.");
  return result?.Trilha2?.split("=")[0];
}
