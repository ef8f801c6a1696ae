import { ArrowLeft } from "lucide-preact";
import type { StyleSearchModal } from "../../../catalog/StyleSearchModal";
import { Screen } from "../../../widgets/Screen";

export default function StyleSearch({ ctrl }: { ctrl: StyleSearchModal }) {
  const { style, definition, values } = ctrl;
  const cancel = (
    <button type="button" onClick={() => ctrl.close()}>
      <ArrowLeft /> Cancelar
    </button>
  );
  return (
    <Screen title="Modelo" before={cancel}>
      <h2>{style.name}</h2>
      <h3>{definition}</h3>
      <div class="stack">
        {values.map((value) => (
          <button type="button" key={value} onClick={() => ctrl.chooseItem(value)}>
            {value}
          </button>
        ))}
      </div>
    </Screen>
  );
}
