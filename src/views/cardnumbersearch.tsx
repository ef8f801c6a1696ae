import type { cardNumberSearchCtrl } from "../tender/storecard/cardNumberSearchCtrl";
import { BackButton } from "../widgets/BackButton";
import { focusFirst } from "../widgets/bind";
import { DocumentField } from "../widgets/fields/DocumentField";
import { Screen } from "../widgets/Screen";

export default function CardNumberSearch({ ctrl }: { ctrl: cardNumberSearchCtrl }) {
  const { document } = ctrl;
  const back = <BackButton onClick={() => ctrl.goBack()} />;
  return (
    <Screen
      title="Pagamento"
      before={back}
      onSubmit={() => ctrl.search()}
      action="Consultar"
      disabled={!ctrl.canSearch}
    >
      <div ref={focusFirst}>
        <DocumentField
          entry={document}
          label="Digite o CPF"
          onText={(text) => {
            document.text = text;
          }}
        />
      </div>
    </Screen>
  );
}
