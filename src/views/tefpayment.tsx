import { CreditCard } from "lucide-preact";
import type { TefPaymentCtrl } from "../eft/TefPaymentCtrl";
import { BackButton } from "../widgets/BackButton";
import { CardReader } from "../widgets/CardReader";
import { Screen } from "../widgets/Screen";

export default function TefPayment({ ctrl }: { ctrl: TefPaymentCtrl }) {
  const back = ctrl.isBackButtonVisible() && (
    <BackButton disabled={ctrl.isBackButtonDisabled()} onClick={() => ctrl.goBack()} />
  );
  return (
    <Screen title="Pagamento" before={back}>
      <CardReader dialogue={ctrl.dialogue} label="Transação TEF">
        <CreditCard />
      </CardReader>
    </Screen>
  );
}
