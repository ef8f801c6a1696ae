import { ScrollText } from "lucide-preact";
import { APP_NAME_DESC } from "../../../foundation/AppFields";
import type { InstallmentPlanPaymentCtrl } from "../../../payment/InstallmentPlanPaymentCtrl";
import { BackButton } from "../../../widgets/BackButton";
import { Screen } from "../../../widgets/Screen";

export default function InstallmentPlanPayment({ ctrl }: { ctrl: InstallmentPlanPaymentCtrl }) {
  const back = <BackButton disabled={ctrl.isAuthorised} onClick={() => ctrl.back()} />;
  return (
    <Screen title={APP_NAME_DESC} before={back}>
      <div class="card-reader">
        <figure>
          <ScrollText aria-hidden />
          <figcaption>Crediário</figcaption>
        </figure>
        <p role="status">{ctrl.message}</p>
      </div>
    </Screen>
  );
}
