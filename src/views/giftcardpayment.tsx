import { ArrowLeft, Gift } from "lucide-preact";
import type { GiftCardPaymentCtrl } from "../tender/giftcard/GiftCardPaymentCtrl";
import { CardReader } from "../widgets/CardReader";
import { Screen } from "../widgets/Screen";

export default function GiftCardPayment({ ctrl: { dialogue } }: { ctrl: GiftCardPaymentCtrl }) {
  const back = dialogue.isSilent && (
    <button
      type="button"
      aria-label="voltar"
      disabled={!dialogue.canCancel}
      onClick={() => dialogue.cancel()}
    >
      <ArrowLeft />
    </button>
  );
  return (
    <Screen title="Pagamento" before={back}>
      <CardReader dialogue={dialogue} label="Cartão Presente">
        <Gift />
      </CardReader>
    </Screen>
  );
}
