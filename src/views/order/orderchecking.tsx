import type { ItemSummary } from "../../cart/service/orderedLines";
import { BackButton } from "../../widgets/BackButton";
import { quantityText } from "../../widgets/cart/quantityText";
import { Screen } from "../../widgets/Screen";

/** Products of the sale's orders that still have to be scanned. */
export default function OrderChecking({ ctrl }: { ctrl: { items: ItemSummary[]; close(): void } }) {
  const { close, items } = ctrl;
  return (
    <Screen
      title="Conferência de Pedidos"
      before={<BackButton label="Voltar" onClick={close} />}
      onSubmit={close}
      action="Voltar"
    >
      <h2>Ítens Divergentes</h2>
      <ul class="rows">
        {items.map((item) => (
          <li key={item}>
            <div>
              <b>{item.productDescription}</b>
              <br />
              Cód: {item.productCode}
              <br />
              Quantidade nos pedidos: <b>{quantityText(item.orderQuantity)}</b>
              <br />
              Quantidade registrada: <b class="bad">{quantityText(item.scannedQuantity)}</b>
            </div>
          </li>
        ))}
      </ul>
    </Screen>
  );
}
