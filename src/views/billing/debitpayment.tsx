import { CreditCard } from "lucide-preact";
import type { DebitPayment } from "../../billing/DebitPayment";
import { CardReader } from "../../widgets/CardReader";
import { Screen } from "../../widgets/Screen";

export default function DebitPaymentWindow({ ctrl }: { ctrl: DebitPayment }) {
  const cancel = ctrl.dialogue.canCancel && (
    <button type="button" onClick={() => ctrl.cancel()}>
      Cancelar
    </button>
  );
  return (
    <Screen title="Pagamento por Débito" after={cancel}>
      <CardReader dialogue={ctrl.dialogue} label="Transação TEF">
        <CreditCard />
      </CardReader>
    </Screen>
  );
}
