import type { EmployeeDiscountsCtrl } from "../discount/EmployeeDiscountsCtrl";
import { NoDiscount } from "../widgets/NoDiscount";
import { Screen } from "../widgets/Screen";

export default function EmployeeDiscounts({ ctrl }: { ctrl: EmployeeDiscountsCtrl }) {
  return (
    <Screen title="Desconto do Funcionário" footer={<NoDiscount onClick={() => ctrl.goOn()} />}>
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
