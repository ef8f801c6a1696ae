import { ArrowLeft, Wallet } from "lucide-preact";
import type { SitefQRPaymentCtrl } from "../../../eft/SitefQRPaymentCtrl";
import { APP_NAME_DESC } from "../../../foundation/AppFields";
import { CardReader } from "../../../widgets/CardReader";
import { Screen } from "../../../widgets/Screen";

export default function SitefQRPayment({ ctrl }: { ctrl: SitefQRPaymentCtrl }) {
  const back = (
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
    <Screen title={APP_NAME_DESC} before={back}>
      <CardReader dialogue={ctrl.dialogue} label="Carteira Digital Sitef">
        <Wallet />
      </CardReader>
    </Screen>
  );
}
