import { Banknote } from "lucide-preact";
import { APP_NAME_DESC } from "../../foundation/AppFields";
import type { GenericPaymentCtrl } from "../../payment/GenericPaymentCtrl";
import { Screen } from "../../widgets/Screen";
import "../../themes/payment.css";

export default function GenericPayment({ ctrl }: { ctrl: GenericPaymentCtrl }) {
  const next = ctrl.isHeldUp && (
    <button type="submit" onClick={() => ctrl.goOn()}>
      Continuar
    </button>
  );
  return (
    <Screen title={APP_NAME_DESC} footer={ctrl.message ?? next}>
      <div class="watermark">
        <Banknote size={96} aria-hidden />
        Pagamento Genérico
      </div>
    </Screen>
  );
}
