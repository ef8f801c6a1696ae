import { ArrowLeft } from "lucide-preact";
import type { PrivateLabelBioPaymentCtrl } from "../../tender/storecard/PrivateLabelBioPaymentCtrl";
import { FaceView } from "../../widgets/FaceView";
import { Screen } from "../../widgets/Screen";

export default function PrivateLabelBioPayment({ ctrl }: { ctrl: PrivateLabelBioPaymentCtrl }) {
  const back = (
    <button type="button" aria-label="voltar" disabled={ctrl.isUnderWay} onClick={() => ctrl.goBack()}>
      <ArrowLeft />
    </button>
  );
  return (
    <Screen title="Pagamento" before={back}>
      <FaceView isBlind={ctrl.isBlind} />
    </Screen>
  );
}
