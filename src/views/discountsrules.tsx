import type { DiscountRulesCtrl } from "../discount/DiscountRulesCtrl";
import { Screen } from "../widgets/Screen";

export default function DiscountsRules({ ctrl }: { ctrl: DiscountRulesCtrl }) {
  return (
    <Screen title="Descontos">
      <h2>{ctrl.params.discountTypes?.description}</h2>
      <p>Qual a regra de descontos?</p>
      <ul class="rows">
        {ctrl.rules.map((rule) => (
          <li key={rule}>
            <button type="button" onClick={() => ctrl.select(rule)}>
              {rule.description}
            </button>
          </li>
        ))}
      </ul>
    </Screen>
  );
}
