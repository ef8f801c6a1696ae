import type { OrderCtrl } from "../../order/OrderCtrl";
import { Screen } from "../../widgets/Screen";

export default function OrderSearchV2Menu({ ctrl }: { ctrl: OrderCtrl }) {
  return (
    <Screen title="Consulta de Pedidos">
      <div class="stack">
        <button type="submit" onClick={() => ctrl.goSearchByDocument()}>
          CPF
        </button>
        <button type="submit" onClick={() => ctrl.goSearchByStatus()}>
          Por Status
        </button>
      </div>
    </Screen>
  );
}
