import { ClipboardCheck } from "lucide-preact";
import type { Order } from "../../order/Order";
import { Screen } from "../../widgets/Screen";

interface Confirmation {
  order?: Order;
  infoText: string;
  /** Something that the operator still has to do himself. */
  warningText?: string;
  close(): void;
}

export default function OrderConfirmation({ ctrl }: { ctrl: Confirmation }) {
  const { infoText, order, warningText } = ctrl;
  return (
    <Screen title="Pedido processado!" onClose={() => ctrl.close()} onSubmit={() => ctrl.close()} action="OK">
      <div class="feedback">
        <ClipboardCheck size={96} class="good" aria-hidden />
        <h2>
          Pedido: {order?.orderNumber} - Loja: {order?.storeNumber}
        </h2>
        <p>{infoText}</p>
        {warningText && <strong class="warning">{warningText}</strong>}
      </div>
    </Screen>
  );
}
