import { CreditCard } from "lucide-preact";
import type { CardDialogue } from "../eft/CardDialogue";
import { CardReader } from "../widgets/CardReader";
import { Screen } from "../widgets/Screen";

/** A question of the card reader, for screens that have no place for it. */
export default function CardReaderWindow({ ctrl }: { ctrl: CardDialogue }) {
  return (
    <Screen title={ctrl.title}>
      <CardReader dialogue={ctrl} label={ctrl.title}>
        <CreditCard />
      </CardReader>
    </Screen>
  );
}
