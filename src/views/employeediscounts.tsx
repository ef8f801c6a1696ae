import type { EmployeeDiscountsCtrl } from "../discount/EmployeeDiscountsCtrl";
import { Screen } from "../widgets/Screen";
import "../themes/discounts.css";

export default function EmployeeDiscounts({ ctrl }: { ctrl: EmployeeDiscountsCtrl }) {
  return (
    <Screen
      title="Desconto do Funcionário"
      footer={
        <div class="stack">
          <button type="button" onClick={() => ctrl.goOn()}>
            Seguir sem aplicar desconto
          </button>
        </div>
      }
    >
      <ul class="rows offers">
        {ctrl.discounts.map((rule) => (
          <li key={rule}>
            <div>
              {rule.code} - {rule.description}
            </div>
            <button type="button" disabled>
              incluir
            </button>
          </li>
        ))}
      </ul>
    </Screen>
  );
}
