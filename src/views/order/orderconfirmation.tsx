import { ClipboardCheck } from "lucide-preact";
import type { Order } from "../../order/Order";
import { Screen } from "../../widgets/Screen";

interface Confirmation extends Pick<Order, "orderNumber" | "storeNumber"> {
  infoText: string;
  /** What the operator has to do himself. */
  warningText?: string;
  close(): void;
}

export default function OrderConfirmation({ ctrl }: { ctrl: Confirmation }) {
  const { infoText, orderNumber, storeNumber, warningText } = ctrl;
  return (
    <Screen
      title="Pedido processado!"
      onClose={() => ctrl.close()}
      footer={
        <button type="submit" onClick={() => ctrl.close()}>
          OK
        </button>
      }
    >
      <div class="feedback">
        <ClipboardCheck size={96} class="good" aria-hidden />
        <h2>
          Pedido: {orderNumber} - Loja: {storeNumber}
        </h2>
        <p>{infoText}</p>
        {warningText && <strong class="warning">{warningText}</strong>}
      </div>
    </Screen>
  );
}
