import { ArrowLeft, CreditCard, UserRound } from "lucide-preact";
import type { CustomerChipSearchCtrl } from "../customer/CustomerChipSearchCtrl";
import { CardReader } from "../widgets/CardReader";
import { Screen } from "../widgets/Screen";

export default function CustomerChipSearch({ ctrl }: { ctrl: CustomerChipSearchCtrl }) {
  const back = ctrl.isEFTBackButtonVisible() && (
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
    <Screen title="Leitura de cartão" before={back}>
      <CardReader dialogue={ctrl.dialogue} label="Identificação de Cliente">
        <CreditCard />
        <UserRound />
      </CardReader>
    </Screen>
  );
}
