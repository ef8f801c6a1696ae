import { Smartphone } from "lucide-preact";
import { formatMoney } from "../../foundation/money";
import type { MobileRechargeOptionsCtrl } from "../../servicesale/MobileRechargeOptionsCtrl";
import { EntryList } from "../../widgets/EntryList";
import { Loading } from "../../widgets/Loading";
import { Screen } from "../../widgets/Screen";

const LONGEST_DESCRIPTION = 34;

export default function MobileRechargeOptions({ ctrl }: { ctrl: MobileRechargeOptionsCtrl }) {
  const entries = ctrl.options.map((option) => ({
    label: `${option.description.slice(0, LONGEST_DESCRIPTION)} - ${formatMoney(option.value)}`,
    icon: Smartphone,
    onClick: () => ctrl.choose(option),
  }));
  return (
    <Screen title="Selecione a Recarga">
      {ctrl.isLoading && <Loading text="Consultando..." />}
      <EntryList entries={entries} />
    </Screen>
  );
}
