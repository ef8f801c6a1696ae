import type { DiscountTypesCtrl } from "../discount/DiscountTypesCtrl";
import { NoDiscount } from "../widgets/NoDiscount";
import { Screen } from "../widgets/Screen";

export default function DiscountsTypes({ ctrl }: { ctrl: DiscountTypesCtrl }) {
  return (
    <Screen title="Descontos" footer={!ctrl.isForLine && <NoDiscount onClick={() => ctrl.goOn()} />}>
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
