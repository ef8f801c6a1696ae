import { Handshake } from "lucide-preact";
import type { CovenantPaymentCtrl } from "../../tender/covenant/CovenantPaymentCtrl";
import { BackButton } from "../../widgets/BackButton";
import { CardReader } from "../../widgets/CardReader";
import { Screen } from "../../widgets/Screen";

export default function CovenantPayment({ ctrl }: { ctrl: CovenantPaymentCtrl }) {
  const back = <BackButton disabled={ctrl.isUnderWay} onClick={() => ctrl.goBack()} />;
  return (
    <Screen title="Pagamento" before={back}>
      <CardReader dialogue={ctrl.dialogue} label="Transação Convênio">
        <Handshake />
      </CardReader>
    </Screen>
  );
}
