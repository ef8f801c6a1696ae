import { ArrowLeft, Handshake } from "lucide-preact";
import type { CovenantPaymentCtrl } from "../../tender/covenant/CovenantPaymentCtrl";
import { CardReader } from "../../widgets/CardReader";
import { Screen } from "../../widgets/Screen";

export default function CovenantPayment({ ctrl }: { ctrl: CovenantPaymentCtrl }) {
  const back = (
    <button type="button" aria-label="voltar" disabled={ctrl.isUnderWay} onClick={() => ctrl.goBack()}>
      <ArrowLeft />
    </button>
  );
  return (
    <Screen title="Pagamento" before={back}>
      <CardReader dialogue={ctrl.dialogue} label="Transação Convênio">
        <Handshake />
      </CardReader>
    </Screen>
  );
}
