import { Banknote, CircleDollarSign } from "lucide-preact";
import type { FinancialCtrl } from "../cash/FinancialCtrl";
import { Screen } from "../widgets/Screen";
import "../themes/customer.css";

const icons = { balance: Banknote, supply: CircleDollarSign };

export default function Financial({ ctrl }: { ctrl: FinancialCtrl }) {
  return (
    <Screen title="Financeiro">
      <ul class="ways">
        {ctrl.allTypes.map(({ css, description, handler }) => {
          const Icon = icons[css];
          return (
            <li key={css}>
              <button type="button" onClick={handler}>
                <Icon aria-hidden /> {description}
              </button>
            </li>
          );
        })}
      </ul>
    </Screen>
  );
}
