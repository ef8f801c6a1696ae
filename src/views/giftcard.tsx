import { Gift } from "lucide-preact";
import type { GiftCardCtrl } from "../tender/giftcard/GiftCardCtrl";
import { CardReader } from "../widgets/CardReader";
import { Screen } from "../widgets/Screen";

export default function GiftCard({ ctrl: { dialogue } }: { ctrl: GiftCardCtrl }) {
  return (
    <Screen title="Cartão Presente">
      <CardReader dialogue={dialogue} label="Cartão Presente">
        <Gift />
      </CardReader>
    </Screen>
  );
}
