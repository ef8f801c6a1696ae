import { Gift } from "lucide-preact";
import type { GiftCardPaymentCtrl } from "../tender/giftcard/GiftCardPaymentCtrl";
import { BackButton } from "../widgets/BackButton";
import { CardReader } from "../widgets/CardReader";
import { Screen } from "../widgets/Screen";

export default function GiftCardPayment({ ctrl: { dialogue } }: { ctrl: GiftCardPaymentCtrl }) {
  const back = dialogue.isSilent && (
    <BackButton disabled={!dialogue.canCancel} onClick={() => dialogue.cancel()} />
  );
  return (
    <Screen title="Pagamento" before={back}>
      <CardReader dialogue={dialogue} label="Cartão Presente">
        <Gift />
      </CardReader>
    </Screen>
  );
}
