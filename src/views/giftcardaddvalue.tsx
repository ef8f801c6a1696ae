import type { GiftCardAddValueCtrl } from "../tender/giftcard/GiftCardAddValueCtrl";
import { bindNumber } from "../widgets/bind";
import { QoCampoMoeda } from "../widgets/fields/QoCampoMoeda";
import { Screen } from "../widgets/Screen";

export default function GiftCardAddValue({ ctrl }: { ctrl: GiftCardAddValueCtrl }) {
  return (
    <Screen title="Cartão Presente" onSubmit={() => ctrl.next()} action="Próximo" disabled={!ctrl.value}>
      <h2>Selecione um valor para o cartão</h2>
      <QoCampoMoeda label="Valor" {...bindNumber(ctrl, "value")} />
      <div class="tabs">
        {ctrl.quickValues.map((value) => (
          <button type="button" key={value} onClick={() => ctrl.add(value)}>
            + R$ {value}
          </button>
        ))}
      </div>
    </Screen>
  );
}
