import { CreditCard, UserRound } from "lucide-preact";
import type { CustomerChipSearchCtrl } from "../customer/CustomerChipSearchCtrl";
import { BackButton } from "../widgets/BackButton";
import { CardReader } from "../widgets/CardReader";
import { Screen } from "../widgets/Screen";

export default function CustomerChipSearch({ ctrl }: { ctrl: CustomerChipSearchCtrl }) {
  const back = ctrl.isEFTBackButtonVisible() && (
    <BackButton disabled={ctrl.isBackButtonDisabled()} onClick={() => ctrl.goBack()} />
  );
  return (
    <Screen title="Leitura de cartão" before={back}>
      <CardReader dialogue={ctrl.dialogue} label="Identificação de Cliente">
        <CreditCard />
        <UserRound />
      </CardReader>
    </Screen>
  );
}
