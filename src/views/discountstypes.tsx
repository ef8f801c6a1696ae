import type { DiscountTypesCtrl } from "../discount/DiscountTypesCtrl";
import { Screen } from "../widgets/Screen";

export default function DiscountsTypes({ ctrl }: { ctrl: DiscountTypesCtrl }) {
  return (
    <Screen
      title="Descontos"
      footer={
        <div class="stack">
          <button type="button" onClick={() => ctrl.goOn()}>
            Seguir sem aplicar desconto
          </button>
        </div>
      }
    >
      <h2>Escolha um tipo de desconto:</h2>
      <ul class="rows">
        {ctrl.types.map((type) => (
          <li key={type}>
            <button type="button" onClick={() => ctrl.select(type)}>
              {type.description}
            </button>
          </li>
        ))}
      </ul>
    </Screen>
  );
}
