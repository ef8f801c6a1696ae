import type { CustomerMenuCtrl } from "../customer/CustomerMenuCtrl";
import { IdentificationWays } from "../widgets/IdentificationWays";
import { Screen } from "../widgets/Screen";

export default function CustomerMenu({ ctrl }: { ctrl: CustomerMenuCtrl }) {
  return (
    <Screen title="Identificação de cliente">
      <IdentificationWays app={ctrl.app} />
    </Screen>
  );
}
