import { IdCard, ListFilter } from "lucide-preact";
import type { OrderCtrl } from "../../order/OrderCtrl";
import { EntryList } from "../../widgets/EntryList";
import { Screen } from "../../widgets/Screen";

export default function OrderSearchV2Menu({ ctrl }: { ctrl: OrderCtrl }) {
  return (
    <Screen title="Consulta de Pedidos">
      <EntryList
        entries={[
          { label: "CPF", icon: IdCard, onClick: () => ctrl.goSearchByDocument() },
          { label: "Por Status", icon: ListFilter, onClick: () => ctrl.goSearchByStatus() },
        ]}
      />
    </Screen>
  );
}
