import { Banknote } from "lucide-preact";
import { APP_NAME_DESC } from "../../foundation/AppFields";
import type { GenericPaymentCtrl } from "../../payment/GenericPaymentCtrl";
import { Screen } from "../../widgets/Screen";

/** Shown while a payment is being made. Looks like the card reader's screen. */
export default function GenericPayment({ ctrl }: { ctrl: GenericPaymentCtrl }) {
  return (
    <Screen title={APP_NAME_DESC}>
      <div class="card-reader">
        <figure>
          <Banknote aria-hidden />
          <figcaption>Pagamento Genérico</figcaption>
        </figure>
        <p role="status">{ctrl.message}</p>
      </div>
    </Screen>
  );
}
