import { ArrowLeft } from "lucide-preact";
import type { cardNumberSearchCtrl } from "../tender/storecard/cardNumberSearchCtrl";
import { focusFirst } from "../widgets/bind";
import { DocumentField } from "../widgets/DocumentField";
import { Screen } from "../widgets/Screen";

export default function CardNumberSearch({ ctrl }: { ctrl: cardNumberSearchCtrl }) {
  const { document } = ctrl;
  const back = (
    <button type="button" aria-label="voltar" onClick={() => ctrl.goBack()}>
      <ArrowLeft />
    </button>
  );
  return (
    <Screen
      title="Pagamento"
      before={back}
      onSubmit={() => ctrl.search()}
      footer={
        <button type="submit" disabled={!ctrl.canSearch}>
          Consultar
        </button>
      }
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
