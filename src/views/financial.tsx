import { Banknote, CircleDollarSign } from "lucide-preact";
import type { FinancialCtrl } from "../cash/FinancialCtrl";
import { EntryList } from "../widgets/EntryList";
import { Screen } from "../widgets/Screen";
import "../themes/customer.css";

const icons = { balance: Banknote, supply: CircleDollarSign };

export default function Financial({ ctrl }: { ctrl: FinancialCtrl }) {
  const entries = ctrl.allTypes.map(({ css, description, handler }) => ({
    label: description,
    icon: icons[css],
    onClick: handler,
  }));
  return (
    <Screen title="Financeiro">
      <EntryList entries={entries} asTiles />
    </Screen>
  );
}
