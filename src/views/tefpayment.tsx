import { ArrowLeft, CreditCard } from "lucide-preact";
import type { TefPaymentCtrl } from "../eft/TefPaymentCtrl";
import { CardReader } from "../widgets/CardReader";
import { Screen } from "../widgets/Screen";

export default function TefPayment({ ctrl }: { ctrl: TefPaymentCtrl }) {
  const back = ctrl.isBackButtonVisible() && (
    <button
      type="button"
      aria-label="voltar"
      disabled={ctrl.isBackButtonDisabled()}
      onClick={() => ctrl.goBack()}
    >
      <ArrowLeft />
    </button>
  );
  return (
    <Screen title="Pagamento" before={back}>
      <CardReader dialogue={ctrl.dialogue} label="Transação TEF">
        <CreditCard />
      </CardReader>
    </Screen>
  );
}
