import { Wallet } from "lucide-preact";
import type { SitefQRPaymentCtrl } from "../../../eft/SitefQRPaymentCtrl";
import { APP_NAME_DESC } from "../../../foundation/AppFields";
import { BackButton } from "../../../widgets/BackButton";
import { CardReader } from "../../../widgets/CardReader";
import { Screen } from "../../../widgets/Screen";

export default function SitefQRPayment({ ctrl }: { ctrl: SitefQRPaymentCtrl }) {
  const back = <BackButton disabled={ctrl.isBackButtonDisabled()} onClick={() => ctrl.goBack()} />;
  return (
    <Screen title={APP_NAME_DESC} before={back}>
      <CardReader dialogue={ctrl.dialogue} label="Carteira Digital Sitef">
        <Wallet />
      </CardReader>
    </Screen>
  );
}
