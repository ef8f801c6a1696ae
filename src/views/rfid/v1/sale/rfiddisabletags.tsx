import { Radio } from "lucide-preact";
import type { RFIDDisableTagsCtrl } from "../../../../capture/RFIDDisableTagsCtrl";
import type { CartItem } from "../../../../cart/CartItem";
import { CartRow } from "../../../../widgets/cart/CartRow";
import { LongList } from "../../../../widgets/LongList";
import { formatMoney } from "../../../../widgets/money";
import { PowerSlider } from "../../../../widgets/PowerSlider";
import { Screen } from "../../../../widgets/Screen";
import { TagMark } from "../../../../widgets/TagMark";
import "../../../../themes/cart.css";

interface Props {
  ctrl: RFIDDisableTagsCtrl;
}

export default function RFIDDisableTags({ ctrl }: Props) {
  const { allDone, inProgress, items, power, session } = ctrl;
  const footer = (
    <div class="bar">
      <button type="button" disabled={inProgress || allDone} onClick={() => ctrl.readAgain()}>
        Reler Itens
      </button>
      <button type="submit" onClick={() => ctrl.finish()}>
        Finalizar
      </button>
    </div>
  );
  return (
    <Screen title="Desativação RFID" footer={footer}>
      <PowerSlider power={power} disabled={!inProgress || session.triggerPressed} />
      <LongList items={items} row={(line) => <Line ctrl={ctrl} line={line} />} />
    </Screen>
  );
}

function Line({ ctrl, line }: Props & { line: CartItem }) {
  const { app, deactivationMap, inProgress } = ctrl;
  const { epcTag = "", groupCode, orderNumber, showrooming, totalExhib, totalValue, unitValue } = line;
  const status = deactivationMap.get(epcTag);
  const details = {
    "Cód.:": app.fields.getItemDisplayCode(line),
    "Pedido:": orderNumber,
    "Preço:": formatMoney(unitValue),
    "Agrup:": groupCode,
    "Desconto:": totalValue > totalExhib && formatMoney(totalValue - totalExhib),
    Showrooming: showrooming,
  };
  return (
    <CartRow title={line.productDescription} details={details}>
      {epcTag && <Radio class={inProgress && !status ? "blinking" : ""} aria-label="Etiqueta RFID" />}
      <span class="amount">
        <strong>{formatMoney(totalExhib)}</strong>
      </span>
      <TagMark status={status} />
    </CartRow>
  );
}
